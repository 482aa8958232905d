import { auth } from "./auth";
import { outcomes as roleplay } from "./roleplay";
import { social } from "./social";

const tryAgain = (zh: string, en: string) => [`${zh}，请稍后重试。`, `${en} Please try again.`];

export const errors = {
  actions: {
    contact: ["联系我们", "Contact us"],
    contact_support: ["联系我们", "Contact us"],
    edit: ["编辑", "Edit"],
    retry: ["重试", "Retry"],
    select_model: ["更换模型", "Change model"],
  },
  contentBlockedCategories: [
    "内容涉及{{categories}}，无法发送。请修改后重试。",
    "This can't be sent because it touches on {{categories}}. Please rephrase it.",
  ],
  contentCategories: {
    abuse: ["辱骂", "abuse"],
    drugs: ["毒品", "drugs"],
    fraud: ["诈骗", "fraud"],
    gambling: ["赌博", "gambling"],
    other: ["违规信息", "prohibited content"],
    politics: ["政治敏感信息", "politically sensitive content"],
    sexual: ["色情", "sexual content"],
    violence: ["暴力", "violence"],
  },
  contentCategorySeparator: ["、", ", "],
  local: {
    codeStillValid: [
      "刚才的验证码还有效。一分钟后可以再要一个。",
      "The code you were sent is still valid. You can ask for another in a minute.",
    ],
    appBroke: ["这里出了点问题", "Something broke here"],
    appBrokeHint: [
      "你的聊天都还在。再试一次，或者重新打开应用。",
      "Your chats are safe. Try again, or open the app anew.",
    ],
    attachmentSaveFailed: [
      "附件无法保存到手机，请检查存储空间。",
      "The attachment couldn't be saved on your phone. Check your free space.",
    ],
    beingCreatedOffline: [
      "伙伴已创建，联网后就会出现。",
      "Your being is created and will appear once you're back online.",
    ],
    beingDeletedOffline: [
      "伙伴已删除，联网后列表会更新。",
      "The being is deleted. The list will update once you're back online.",
    ],
    beingSavedOffline: [
      "修改已保存，联网后就会显示。",
      "Your changes are saved and will show once you're back online.",
    ],
    credentialsRequired: ["请输入账号和密码", "Enter your account and password"],
    deleteMessageSyncFailed: [
      "消息已删除，联网后聊天会更新。",
      "The message is deleted. The chat will update once you're back online.",
    ],
    emailRequired: ["请输入邮箱地址", "Enter your email address"],
    exportAttachmentDownloadFailed: [
      "有附件未能下载，导出没有完成。请检查网络后重试。",
      "An attachment couldn't be downloaded, so the export stopped. Check your connection and try again.",
    ],
    invalidServiceUrl: ["服务器地址无效：{{url}}", "The server address isn't valid: {{url}}"],
    legacyFillFailed: tryAgain("无法载入这段旧聊天", "This earlier chat couldn't be loaded."),
    legacyMemoryImportFailed: tryAgain("记忆导入失败", "The memories couldn't be imported."),
    legacySessionExpired: [
      "网站登录态已失效，请重新登录",
      "The link to your earlier account has expired. Please sign in again to bring it over.",
    ],
    onboardingSavedOffline: [
      "资料已保存，本地数据将在连接恢复后同步",
      "Your profile is saved and will show once you're back online.",
    ],
    openChatFailed: tryAgain("无法打开聊天", "The chat couldn't be opened."),
    phoneRequired: ["请输入手机号", "Enter your phone number"],
    regenerateMessageSyncFailed: [
      "新的回复已经生成，联网后就会显示。",
      "The new reply is ready and will show once you're back online.",
    ],
    requestFailed: tryAgain("请求失败", "Something went wrong."),
    savedOffline: ["已保存，联网后就会显示。", "Saved. It will show here once you're back online."],
    serverUnavailable: [
      "无法连接服务器，请检查网络后重试。",
      "Can't reach the server. Check your connection and try again.",
    ],
    sessionReplaced: [
      "你的账号已在另一台设备上登录，请重新登录。",
      "Your account was signed in on another device. Please sign in again.",
    ],
    syncReplyFailed: [
      "回复已经生成，但还没有同步到手机，请检查网络。",
      "The reply is ready but hasn't reached your phone yet. Check your connection.",
    ],
    syncSessionFailed: tryAgain("无法同步你的数据", "Your data couldn't be synced."),
    updateMessageSyncFailed: [
      "修改已保存，联网后就会显示。",
      "Your edit is saved and will show once you're back online.",
    ],
  },
  operations: {
    checkInFailed: tryAgain("签到失败", "Couldn't check in."),
    copyChatFailed: tryAgain("无法复制聊天", "The chat couldn't be copied."),
    createBeingFailed: tryAgain("无法创建伙伴", "Your being couldn't be created."),
    deleteBeingFailed: tryAgain("无法删除伙伴", "The being couldn't be deleted."),
    deleteChatFailed: tryAgain("无法删除聊天", "The chat couldn't be deleted."),
    deleteMessageFailed: tryAgain("无法删除消息", "The message couldn't be deleted."),
    exportChatFailed: tryAgain("无法导出聊天", "The chat couldn't be exported."),
    legacyOnboardingFailed: ["完成老用户设置失败", "Your earlier account couldn't be brought over. Please try again."],
    listDebugOTAVersionsFailed: tryAgain("无法载入版本列表", "The list of versions couldn't be loaded."),
    loadCheckInFailed: tryAgain("无法载入签到信息", "Your check-ins couldn't be loaded."),
    loadInvitationFailed: tryAgain("无法载入邀请信息", "Your invitations couldn't be loaded."),
    loadLegacyStatisticsFailed: tryAgain("无法载入旧账号的信息", "Your earlier account couldn't be loaded."),
    loadMailFailed: tryAgain("无法打开来信", "The letter couldn't be opened."),
    loadMailboxFailed: tryAgain("无法载入信箱", "Your inbox couldn't be loaded."),
    loadMemoryFailed: tryAgain("无法载入记忆", "The memories couldn't be loaded."),
    loadPromptFailed: tryAgain("无法载入提示词", "The prompt couldn't be loaded."),
    loadResonanceFailed: tryAgain("无法载入共鸣余额", "Your Resonance balance couldn't be loaded."),
    markReadFailed: tryAgain("无法标为已读", "Couldn't mark it as read."),
    onboardingFailed: tryAgain("无法保存你的资料", "Your profile couldn't be saved."),
    regenerateMessageFailed: tryAgain("无法重新生成回复", "The reply couldn't be regenerated."),
    registerFailed: tryAgain("注册失败", "Couldn't sign you up."),
    renameChatFailed: tryAgain("无法修改聊天名称", "The chat couldn't be renamed."),
    resetPasswordFailed: tryAgain("无法重置密码", "Your password couldn't be reset."),
    saveBeingFailed: tryAgain("无法保存伙伴", "Your being couldn't be saved."),
    saveChatBubbleSkinFailed: tryAgain("无法保存气泡样式", "The bubble style couldn't be saved."),
    saveHistoricalMessageEditingFailed: tryAgain("无法保存设置", "The setting couldn't be saved."),
    saveMemoryFailed: tryAgain("无法保存记忆", "The memory couldn't be saved."),
    savePersonalizationFailed: tryAgain("无法保存个人资料", "Your profile couldn't be saved."),
    saveProactiveMessagesFailed: tryAgain("无法保存设置", "The setting couldn't be saved."),
    savePromptFailed: tryAgain("无法保存提示词", "The prompt couldn't be saved."),
    saveTimeZoneFailed: tryAgain("无法保存时区", "Your time zone couldn't be saved."),
    sendEmailCodeFailed: tryAgain("无法发送邮箱验证码", "The code couldn't be sent to your email."),
    sendFeedbackFailed: tryAgain("反馈发送失败", "Your feedback couldn't be sent."),
    sendPasswordResetCodeFailed: tryAgain("无法发送验证码", "The code couldn't be sent."),
    sendPhoneCodeFailed: tryAgain("无法发送短信验证码", "The code couldn't be sent to your phone."),
    stopReplyFailed: tryAgain("无法停止回复", "The reply couldn't be stopped."),
    switchDebugOTAFailed: tryAgain("无法切换调试更新", "The debug channel couldn't be switched."),
    switchMinorModeFailed: tryAgain("无法切换未成年人模式", "Minor mode couldn't be switched."),
    updateMemoryLevelFailed: tryAgain("无法修改记忆强度", "The memory strength couldn't be changed."),
    updateMessageFailed: tryAgain("无法修改消息", "The message couldn't be edited."),
    verifyDebugOTAFailed: tryAgain("无法验证密码", "The password couldn't be checked."),
  },
  server: {
    auth: {
      accountUnavailable: auth.accountUnavailable,
      appVersionUnsupported: auth.appVersionUnsupported,
      emailTaken: auth.emailTaken,
      invalidCredentials: auth.invalidCredentials,
      invalidEmail: auth.invalidEmail,
      invalidInviteCode: auth.invalidInviteCode,
      invalidPassword: auth.invalidPassword,
      invalidPhone: auth.invalidPhone,
      passwordResetInvalid: auth.passwordResetInvalid,
      phoneTaken: auth.phoneTaken,
      sessionExpired: ["登录已过期，请重新登录。", "Your session has expired. Please sign in again."],
      verificationInvalid: auth.verificationInvalid,
    },
    being: {
      assistantContextInvalid: [
        "请输入有效的上下文设置：每项都是正整数，重叠部分小于触发长度。",
        "Enter valid context settings: whole numbers above 0, with an overlap smaller than the trigger.",
      ],
      assistantEditForbidden: ["这位助手不能修改。", "This assistant can't be edited."],
      notFound: ["找不到这位伙伴，可能已被删除。", "This being can't be found. It may have been deleted."],
    },
    bridge: {
      codeInvalid: [
        "配对码不对，或者已经过期。请在终端里重新获取。",
        "This code is wrong or has expired. Get a new one from your terminal.",
      ],
    },
    growth: {
      assetLocked: ["这件装扮还没有解锁。", "You haven't unlocked this yet."],
      materialLimit: ["选的消息太多了，请去掉几条。", "That's too many messages. Please remove some."],
      sourceGone: ["原来的消息已经不在了。", "These messages are no longer there."],
      workChanged: [
        "这份留念在别处改过了。可以把你的改动另存为新的一份。",
        "This keepsake was changed elsewhere. You can save yours as a new one.",
      ],
      workNotFound: ["找不到这份留念，可能已被删除。", "This keepsake can't be found. It may have been deleted."],
    },
    hippocampus: {
      assessmentPriceChanged: [
        "测评的价格刚刚变了，请看过新价格再决定。",
        "The price of the test has just changed. Please look at it once more.",
      ],
      codingFailed: tryAgain("记忆没有整理好", "The memories couldn't be put in order."),
      entryNotFound: ["这条记忆已经不在了。", "This memory is no longer there."],
      memoryEmpty: ["记忆不能是空的。", "A memory can't be empty."],
      notUnderstood: [
        "没有听懂想改变什么。可以说得具体一点，比如「说话更简短」。",
        'It wasn\'t clear what should change. Try something specific, such as "answer more briefly".',
      ],
      shapeDisabled: ["现在还不能这样修改。", "This can't be changed right now."],
      turnRunning: ["上一次改变还在处理，请稍等。", "The last change is still being worked on."],
      versionChanged: [
        "刚才又有了别的改变，请看过最新的内容再决定。",
        "Something else has changed meanwhile. Please look at it once more.",
      ],
    },
    minorMode: {
      passwordFormat: ["密码需要是 4 位数字。", "The password must have 4 digits."],
      passwordIncorrect: ["密码不正确。", "Wrong password."],
    },
    persona: {
      importFailed: tryAgain("没能从文件里读出人物", "No character could be made from this file."),
      importTimeout: [
        "文件太长，没能及时读完。请换一份短一些的再试。",
        "Reading this file took too long. Please try a shorter one.",
      ],
    },
    phone: {
      regenerateFailed: tryAgain("无法重新生成回复", "The reply couldn't be regenerated."),
      regenerateUnavailable: ["这条回复已经不能重新生成了。", "This reply can no longer be regenerated."],
      withdrawExpired: ["时间太久，已经不能撤回了。", "It's too late to unsend this message."],
    },
    roleplay,
    skinStudio: {
      limitReached: ["皮肤设计已达到上限。", "You've reached the limit for designing skins."],
    },
    social: {
      conflict: social.conflict,
      forbidden: social.forbidden,
      friendRequired: social.friendRequired,
      invalid: social.invalid,
      notFound: social.notFound,
    },
  },
  ws: {
    "APP-BALANCE-001": ["共鸣余额不足，无法继续。", "You don't have enough Resonance for this."],
    "APP-CONTENT-001": [
      "内容不符合社区规范，无法发送。请修改后重试。",
      "This can't be sent because it breaks the content rules. Please rephrase it.",
    ],
    "APP-CONTENT-002": [
      "内容规则还没有准备好，暂时无法发送。请检查网络后重试。",
      "The content rules haven't loaded yet, so nothing can be sent. Check your connection and try again.",
    ],
    "APP-MODEL-001": [
      "这个模型暂时不可用，请更换模型。",
      "This model isn't available right now. Please choose another.",
    ],
    "APP-SYNC-001": [
      "回复已经生成，但还没有同步到手机，请检查网络。",
      "The reply is ready but hasn't reached your phone yet. Check your connection.",
    ],
    "LLM-MODEL-001": [
      "这个模型暂时不可用，请更换模型。",
      "This model isn't available right now. Please choose another.",
    ],
    "LLM-SERVICE-004": tryAgain("模型服务繁忙", "The model is busy."),
    "LLM-SERVICE-005": tryAgain("模型服务暂时不可用", "The model isn't responding."),
    chat_request_not_received: ["消息没有送达，请重试。", "Your message didn't get through. Please try again."],
    phone: {
      asrConfiguration: ["语音识别暂时不可用，请联系我们。", "Speech recognition isn't available. Please contact us."],
      asrInvalidAudio: ["无法识别这段录音，请重新录制。", "This recording can't be used. Please record it again."],
      asrNoSpeech: ["没有听到说话声，请重新录制。", "No speech was heard. Please record it again."],
    },
    reply_truncated: ["回复没有写完，请重试。", "The reply broke off. Please try again."],
    session_replaced: [
      "你的账号已在另一台设备上登录，请重新登录。",
      "Your account was signed in on another device. Please sign in again.",
    ],
    unauthenticated: ["登录已过期，请重新登录。", "Your session has expired. Please sign in again."],
  },
};
