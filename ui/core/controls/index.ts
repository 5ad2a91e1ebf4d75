export * from './Brand';
export * from './Button';
export * from './CodeBoxes';
export * from './cn';
export * from './Fields';
export { DotSpinner, SquareSpinner } from './Spinners';
