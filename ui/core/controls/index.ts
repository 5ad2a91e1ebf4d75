export * from './Brand';
export * from './Button';
export * from './cn';
export * from './Fields';
export { DotSpinner, SquareSpinner } from './Spinners';
