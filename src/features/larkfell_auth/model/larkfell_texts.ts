/** The provider's own words, in Japanese and Chinese at once: its customers see them whatever the app's language is. */
export const larkfellTexts = {
  login: {
    title: "Larkfell",
    subtitle: "ポータルアカウントでログイン / 使用门户账号登录",
    email: "メール / 邮箱",
    password: "パスワード / 密码",
    submit: "ログイン / 登录",
    noAccount: "アカウントがない場合はポータルサイトでご登録ください\n没有账号请到门户网站注册",
    inputMissing: "メールとパスワードを入力してください / 请输入邮箱和密码",
    failed: (status: number) => `ログインに失敗しました / 登录失败 (HTTP ${status})`,
  },
  subscriptions: {
    failed: (status: number) => `サブスク取得に失敗 / 拉取订阅失败 (HTTP ${status})`,
    importFailed: (reason: string) => `サブスクの取り込みに失敗 / 订阅导入失败: ${reason}`,
    nameWithEnd: (plan: string, date: string) => `${plan} · ${date} 到期`,
  },
  /** By the portal's words; any other status speaks for itself. */
  status: {
    active: "有効 / 激活中",
    grace_period: "猶予期間 / 宽限期",
    pending_approval: "承認待ち / 待审核",
    expired: "期限切れ / 已过期",
    suspended: "停止 / 已暂停",
    cancelled: "キャンセル / 已取消",
  } as Partial<Record<string, string>>,
};
