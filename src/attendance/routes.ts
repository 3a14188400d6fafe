import type { Routes } from '../core/navigation/routes';

interface Params {
  Attendance: undefined;
  AttendanceRecords: undefined;
  AttendanceSettings: undefined;
  AttendanceManagement: undefined;
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const attendanceRoutes: Routes<keyof Params> = {
  Attendance: { load: async () => (await import('./clock/AttendanceScreen')).AttendanceScreen },
  AttendanceRecords: {
    title: '打卡记录',
    load: async () => (await import('./month/AttendanceRecordsScreen')).AttendanceRecordsScreen,
  },
  AttendanceSettings: {
    title: '打卡设置',
    isOfCompany: true,
    load: async () => (await import('./clock/AttendanceSettingsScreen')).AttendanceSettingsScreen,
  },
  AttendanceManagement: {
    isOfCompany: true,
    load: async () =>
      (await import('./admin/AttendanceManagementScreen')).AttendanceManagementScreen,
  },
};
