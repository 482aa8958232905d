const termsZh = `# 用户协议

使用 Ostrel，即表示你同意以下内容。

## 你的账号

请使用你自己的手机号或邮箱注册，并妥善保管密码。你可以随时在「设置」中注销账号。

## AI 伙伴

伙伴是 AI 角色，不是真人。他们的回复由模型生成，可能出错，不能代替医疗、法律、财务或心理方面的专业意见。如果你正处于危险之中，请立即联系当地的紧急服务。

## 你的内容

你写下和上传的内容属于你。我们只为了向你提供服务而处理这些内容。请不要发布违法、骚扰他人或侵犯他人权利的内容；这样的内容可能无法发送或会被移除，严重时账号会被停用。

## 未成年人

未成年人应在监护人同意后使用，并开启未成年人模式。

## 费用

部分功能会消耗共鸣。所需的数量会在使用前告诉你；按用量计算的，会在使用后告诉你。

## 服务变化

我们会不断改进应用，功能可能随之变化。协议有重要修改时，我们会在应用内通知你。`;

const termsEn = `# Terms of Service

By using Ostrel you agree to the following.

## Your account

Sign up with your own phone number or email and keep your password safe. You can delete your account in Settings at any time.

## AI beings

Beings are AI characters, not people. A model writes their replies. They can be wrong, and they don't replace medical, legal, financial or psychological advice. If you are in danger, contact your local emergency services right away.

## Your content

What you write and upload is yours. We process it only to provide the service to you. Don't post anything that is illegal, harasses others or violates their rights. Such content may be refused or removed, and in serious cases the account is suspended.

## Minors

Minors need a guardian's consent and should use minor mode.

## Costs

Some features use Resonance. You see what they need before you use them. Where the price depends on use, you see it afterwards.

## Changes

We keep improving the app, so features may change. We tell you in the app about important changes to these terms.`;

const privacyZh = `# 隐私政策

这里说明 Ostrel 处理哪些数据，以及原因。

## 我们处理的数据

- **账号**：你的手机号或邮箱、称呼、头像和时区。
- **内容**：你与伙伴的聊天、图片、文件和语音，以及伙伴的记忆。伙伴需要它们才能回复并记住你。
- **设备**：应用版本、系统版本、设备型号和语言，用于保持应用正常运行。

## 保存在哪里

你的数据保存在我们的服务器上，并在你的手机上留有一份副本，方便离线查看。登录凭证保存在系统的安全存储中。

## 谁会看到

为了生成回复，聊天内容会发送给你所选模型的服务方。你发布到广场的内容会被其他用户看到。

## 诊断日志

应用会在手机上保留最近七天的诊断日志。排查问题时，我们可能会读取某一天的日志；你也可以在反馈中主动附上日志。

## 你的选择

你可以随时查看、修改和删除伙伴的记忆，下载深聊的记录，或者注销账号。注销后，你的数据会被永久删除。`;

const privacyEn = `# Privacy Policy

This page says which data Ostrel handles, and why.

## What we handle

- **Account**: your phone number or email, the name you go by, your avatar and your time zone.
- **Content**: your chats with beings, with their images, files and voice messages, and the beings' memories. Beings need them to reply and to remember you.
- **Device**: app version, system version, device model and language, to keep the app working.

## Where it is kept

Your data is kept on our servers, with a copy on your phone so that you can read it offline. Your sign-in is kept in the system's secure storage.

## Who sees it

To write a reply, the conversation is sent to the provider of the model you chose. What you post on the plaza is visible to other users.

## Diagnostic logs

The app keeps diagnostic logs of the last seven days on your phone. We may read the log of a day to find the cause of a problem, and you can attach one to your feedback.

## Your choices

You can read, change and delete your beings' memories, download your long chats or delete your account at any time. Deleting your account permanently deletes your data.`;

/** Whole documents in Markdown. */
export default {
  back: ["返回", "Back"],
  privacy: [privacyZh, privacyEn],
  privacyTitle: ["隐私政策", "Privacy Policy"],
  terms: [termsZh, termsEn],
  termsTitle: ["用户协议", "Terms of Service"],
};
