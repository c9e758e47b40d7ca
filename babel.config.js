module.exports = (api) => {
  api.cache(true);
  return {
    presets: ['babel-preset-expo'],
    // The style runtime reads the style sheets before the React compiler rewrites the components.
    plugins: [['react-native-unistyles/plugin', { root: 'src' }]],
  };
};
