export {
  type CompanyEmployee,
  getCompanyEmployees,
  type PersonOption,
  useCompanyEmployees,
} from './employees';
export { getCachedGroupName } from './group-names';
export { PeoplePicker } from './PeoplePicker';
export { PersonName } from './PersonName';
