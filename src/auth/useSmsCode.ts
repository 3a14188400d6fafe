import { useCallback, useEffect, useRef, useState } from 'react';
import { clamp } from '../core/clamp';
import { logWarn } from '../core/log';
import { authApi, type SmsScene } from './authApi';

interface Options {
  scene: SmsScene;
  cooldownSeconds?: number;
  autoLoadCaptcha?: boolean;
}

/** Asks for an SMS code: a picture to read, its answer, and a countdown until the next request. */
export function useSmsCode({ scene, cooldownSeconds = 60, autoLoadCaptcha = true }: Options) {
  const [captcha, setCaptcha] = useState({ id: '', image: '', hasFailed: false });
  const [captchaCode, setCaptchaCode] = useState('');
  const [sending, setSending] = useState(false);
  const { countdown, startCountdown } = useCountdown(cooldownSeconds);

  const refreshCaptcha = useCallback(async () => {
    try {
      const { captchaId, image } = await authApi.captcha();
      setCaptcha({ id: captchaId, image: `data:image/jpeg;base64,${image}`, hasFailed: false });
    } catch (error) {
      logWarn('Get captcha error:', error);
      setCaptcha({ id: '', image: '', hasFailed: true });
    }
  }, []);

  useEffect(() => {
    if (autoLoadCaptcha) refreshCaptcha();
  }, [autoLoadCaptcha, refreshCaptcha]);

  /** Rejects with words for the person. */
  async function sendCode(phone: string): Promise<void> {
    const answer = captchaCode.trim();
    if (countdown > 0) throw new Error('请等待倒计时结束');
    if (answer.length < 4) throw new Error('请输入图形验证码');
    if (!captcha.id) throw new Error('图形验证码已失效，请点击图片刷新');
    setSending(true);
    try {
      await authApi.sendSmsCode({
        phone,
        captchaCode: answer,
        captchaId: captcha.id,
        type: scene,
      });
      startCountdown();
    } finally {
      // An answer counts once, right or wrong.
      setSending(false);
      setCaptchaCode('');
      await refreshCaptcha();
    }
  }

  return {
    captchaImage: captcha.image,
    hasCaptchaFailed: captcha.hasFailed,
    captchaCode,
    setCaptchaCode,
    refreshCaptcha,
    sendCode,
    sending,
    countdown,
    countdownActive: countdown > 0,
  };
}

function useCountdown(seconds: number) {
  const [countdown, setCountdown] = useState(0);
  const timer = useRef<ReturnType<typeof setInterval>>(undefined);
  useEffect(() => () => clearInterval(timer.current), []);
  useEffect(() => {
    if (countdown === 0) clearInterval(timer.current);
  }, [countdown]);

  const startCountdown = () => {
    const end = Date.now() + seconds * 1000;
    // By the clock: the ticks stand still while the person reads the code in another app.
    const tick = () => setCountdown(clamp(Math.round((end - Date.now()) / 1000), 0, seconds));
    clearInterval(timer.current);
    setCountdown(seconds);
    timer.current = setInterval(tick, 1000);
  };
  return { countdown, startCountdown };
}

/** Eleven digits, as mobile numbers of the mainland have them. */
export const isValidMainlandMobile = (text: string) => /^1[3-9]\d{9}$/.test(text);
