#include "conversation_titles.h"
#include "assistant_texts.h"
#include "core/json/codec.h"
#include "stored_message.h"
#include <QRegularExpression>

/// Generic names for this kind of conversation.
static QList<QString (AssistantTexts::*)() const> plainNames(ChatScopeKind kind) {
    if (kind == ChatScopeKind::general) return {&AssistantTexts::sessionTitleGeneral};
    if (kind == ChatScopeKind::quiz)
        return {&AssistantTexts::sessionTitleUnavailable, &AssistantTexts::sessionTitleQuizNone};
    return {&AssistantTexts::sessionTitleUnavailable};
}

static QString textIn(AppLocale language, QString (AssistantTexts::*name)() const) {
    AssistantTexts texts;
    texts.locale = language;
    return (texts.*name)();
}

QString defaultTitle(ChatScopeKind kind, AppLocale language) {
    return textIn(language, plainNames(kind).first());
}

std::optional<QString> translatedDefaultTitle(AppLocale language, const Json &about) {
    const auto kind = enumFromName<ChatScopeKind>(entryOf(about, "scope"));
    if (!kind || entryOf(about, "titleOrigin") != "initial") return {};
    const QString title = decodeText(entryOf(about, "title"));
    for (const auto name : plainNames(*kind))
        for (const AppLocale given : {AppLocale::ko, AppLocale::en}) {
            const QString known = textIn(given, name);
            if (title == known || title.startsWith(known + " ("))
                return textIn(language, name) + title.sliced(known.size());
        }
    return {};
}

bool canGenerateTitle(const Json &about, bool attempted) {
    return about.value("titleOrigin", Json()) == "initial" &&
        (about.value("titleGenerationAttempted", Json()) == true) == attempted;
}

QString withQuizDate(const Json &about, const QString &title) {
    static const QRegularExpression date("\\A[0-9]{4}-[0-9]{2}-[0-9]{2}");
    const auto found = date.match(decodeText(about["title"]));
    return about["scope"] == "quiz" && found.hasMatch() ? found.captured() + " (" + title + ')'
                                                        : title;
}
