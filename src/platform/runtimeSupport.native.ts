// What phones need before the router loads.
import 'react-native-gesture-handler';
import 'react-native-reanimated';
