export const enPersonas = {};
