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
  account: {
    title: "Larkfell アカウント / 账户",
    signedIn: "ログイン中のアカウント / 当前登录账号",
    notSignedIn: "未登录 / ログインしていません",
    reload: "再読み込み / 刷新",
    empty: "この账号にサブスクがありません / 此账号在门户没有任何套餐",
    emptyHint: "下のボタンからポータルでご購入ください / 请从下方按钮到门户购买",
    switchHint: "ホーム画面上部の回線名(▼)からプランを切り替えられます。\n在主页顶部的线路名称处点 ▼ 可切换套餐。",
    status: "状态 / ステータス",
    traffic: "流量 / データ量",
    end: "到期 / 有効期限",
    notConnectable: "この状態では接続できません。有効化/更新してください。\n该状态不可连线,请在门户激活/续费后使用。",
    subscribe: "サブスク購入 / 订阅套餐 (ポータルで決済)",
    paymentNote:
      "アプリ内で決済は行いません。ポータルサイト(クレジット/USDT)で行います。\nApp 内不处理支付,付款在门户网页完成(信用卡/USDT)。",
    logOut: "ログアウト / 退出登录",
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
