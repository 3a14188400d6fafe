/** The network that the phone is on: mobile data, until a test says otherwise. */
export const NetInfoStateType = { wifi: 'wifi' };

export const connection = { type: 'cellular', details: {} };

export default { configure: () => {}, refresh: async () => connection };
