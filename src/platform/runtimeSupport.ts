// Browsers need nothing before the router loads.
export {};
