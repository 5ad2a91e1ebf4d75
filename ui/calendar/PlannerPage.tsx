import { Planner } from './planner/Planner';

/** The route's screen; it takes the whole sheet. */
export const PlannerPage = Planner;
