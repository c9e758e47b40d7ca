/**
 * Stands in for React Native's old renderer, which draws nothing any more. What packages still ask it for, the new one does
 * in the same way.
 */
const { default: events } = require('react-native/Libraries/EventEmitter/RCTEventEmitter');

// Called late, since the new one can only load once there is something to draw.
const renderer = () => require('react-native/Libraries/Renderer/shims/ReactFabric').default;

// Native code may still report to the old renderer. Without a receiver, that would end the app.
events.register({ receiveEvent() {}, receiveTouches() {} });

module.exports = {
  findHostInstance_DEPRECATED: (component) => renderer().findHostInstance_DEPRECATED(component),
  findNodeHandle: (component) => renderer().findNodeHandle(component),
  sendAccessibilityEvent: (view, type) => renderer().sendAccessibilityEvent(view, type),
  // The new renderer batches all updates by itself.
  unstable_batchedUpdates: (run, value) => run(value),
};
