/** The model settings keep their English texts. */
export { modelSettings } from '../en/modelSettings';
