#include "devserver/providers/model.h"
#include <QRegularExpression>

namespace dev {

static const char *const unknownKorean =
    R"(지금은 진짜 모델이 아니라 **개발용 서버**가 대답하고 있어서, 외워 둔 것만 말할 수 있어요. 이런 것을 물어보세요.

- 단어 하나: “猫舌가 뭐예요?”, “はがいたい”
- 문법: “て형이 자꾸 섞여요”, “は와 が의 차이”
- 바꾸기: “내가 자꾸 틀리는 단어로 단어장 만들어 줘”
- 웹: “내년 일본어능력시험은 언제야? 웹에서 찾아 줘”

`/help`라고 쓰면 오류나 느린 연결도 흉내 낼 수 있어요.)";
static const char *const unknownEnglish =
    R"(This is the **development server**, not a real model, so it only knows what it has learnt by heart. Ask it something like this:

- one word: “What does 猫舌 mean?”, “Is ねこ among my words?”
- grammar: “I keep mixing up the て-form”, “は or が?”
- a change: “Make me a wordbook of what I keep getting wrong”
- the web: “When is next year's JLPT? Search the web”

Write `/help` to see how it plays errors and slow connections.)";

static bool isParticle(const QString &term) {
    return term.size() == 1 && term[0] >= u'ぁ' && term[0] <= u'ん';
}

/// Returns the candidate terms without particles.
static std::optional<ModelReply> replyWithTerms(const Question &question) {
    if (!question.wantsTerms) return {};
    Json terms = Json::array();
    const auto list =
        Json::parse(question.text.substr(
                        std::min(question.text.rfind("Candidates: ") + 12, question.text.size())),
            nullptr, false);
    for (const auto &term : list.is_array() ? list : Json::array())
        if (!isParticle(QString::fromStdString(term))) terms.push_back(term);
    return ModelReply{.text = Json{{"terms", terms}}.dump()};
}

/// Marks translations with their provider. Pictures are read only if a test says what is there.
static std::optional<ModelReply> replyToGame(const Question &question) {
    std::string text;
    if (holds(question.instructions, "Transcribe the visible Japanese text"))
        text = question.call->backend.options.gameText;
    else if (holds(question.instructions, "Translate the Japanese game dialogue"))
        text = "개발용 서버의 번역: " + question.text;
    else return {};
    if (text.empty()) return ModelReply{.refusal = "blind"};
    return ModelReply{.text = Json{{"text", text}}.dump()};
}

/// Confirms that attachments were received, without processing them.
static std::optional<ModelReply> replyToAttachments(const Question &question) {
    const auto count = std::to_string(question.attachments);
    if (!question.attachments) return {};
    return ModelReply{.text = inKorean(question) ? "첨부 " + count +
                "개를 잘 받았어요 📎\n\n개발용 서버는 들여다볼 수 없지만, 진짜 모델이라면 여기서 "
                "**무엇이 쓰여 있는지** 읽고 설명해 줘요."
                                                 : "I have received " + count +
                (question.attachments == 1 ? " attachment" : " attachments") +
                " 📎\n\nThe development server can't look at them. "
                "A real model would read **what is written there** and explain it."};
}

ModelReply replyTo(const Question &question) {
    for (const auto way : {replyToCommands, replyToGame, replyWithTerms, replyToAttachments,
             cannedReply, replyFromTools})
        if (const auto reply = way(question)) return *reply;
    return {.text = inKorean(question) ? unknownKorean : unknownEnglish};
}

}  // namespace dev
