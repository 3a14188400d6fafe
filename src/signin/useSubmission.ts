import { getAuthErrorMessage } from '../auth/authErrorMessage';
import { isValidMainlandMobile } from '../auth/useSmsCode';
import { logWarn } from '../core/log';
import { showAlert } from '../platform/dialogs/alert';
import { useAction } from '../ui/screens/useAction';

interface Submission {
  phone: string;
  code: string;
  /** Tells of its success itself: a sign-in has closed the screen by then. */
  send(): Promise<void>;
  failure: string;
  logTag: string;
}

/** The main button of a form with an SMS code. A lost network is not blamed on the code. */
export function useSubmission({ phone, code, send, failure, logTag }: Submission) {
  const { run, isBusy } = useAction(send, {
    failure,
    onFailure(_, error) {
      logWarn(logTag, error);
      showAlert('提示', getAuthErrorMessage(error, failure));
    },
  });
  const submit = () => {
    if (!isValidMainlandMobile(phone)) showAlert('提示', '手机号错误');
    else if (!/^[0-9]{4}$/.test(code)) showAlert('提示', '短信验证码错误');
    else void run();
  };
  return { isSubmitting: isBusy, submit };
}
