#include "manual_sections.h"
#include "l10n/texts.h"

namespace {

struct Section {
    const char *id, *icon, *texts;  // `texts` is the key prefix of its texts
    std::vector<TourLine> lines;
};
struct Group {
    const char *title;
    std::vector<Section> sections;
};

constexpr auto word = "/words/demo-1", wordbook = "/wordbooks/demo-wb-1",
               quizSettings = "/settings/quiz?advanced", assistantSettings = "/settings/ai-model";

const std::vector<Group> groups{
    {"manual.groupWords",
        {
            {"words-list", "book-a", "manual.wordsList",
                {
                    {"s1", "/words", "nav.words"},
                    {"s2", nullptr, "words.add"},
                    {"s3", nullptr, "words.reveal"},
                    {"s4", nullptr, "words.scope-toggle"},
                    {"s5", nullptr, "words.sort"},
                    {"s6", nullptr, "words.practice"},
                    {"s7", nullptr, "words.card-reveal"},
                }},
            {"add-word-ocr", "image-plus", "manual.addWordOcr",
                {
                    {"s1", "/words/scan", "scan.pick"},
                    {"s2"},
                    {"s4"},
                    {"s3"},
                }},
            {"add-word-text", "text-select", "manual.addWordText",
                {
                    {"s1", "/words/scan-text", "scan.text"},
                    {"s2", "/words", "words.add"},
                    {"s3"},
                }},
            {"add-word-manual", "pencil", "manual.addWordManual",
                {
                    {"s1", "/words/create", "word-form.dictionary"},
                    {"s6", nullptr, "word-form.dictionary"},
                    {"s2", nullptr, "word-form.tags"},
                    {"s3", nullptr, "word-form.wordbooks"},
                    {"s4", nullptr, "word-form.submit-continue"},
                    {"s5", nullptr, "word-form.submit"},
                }},
            {"word-detail", "mouse-pointer-click", "manual.wordDetail",
                {
                    {"s1", word, "word-detail.reveal"},
                    {"s12"},
                    {"s2", nullptr, "word-detail.read-aloud"},
                    {"s3", nullptr, "word-detail.writing"},
                    {"s10", nullptr, "word-detail.next"},
                    {"s7", nullptr, "word-detail.ask-ai"},
                    {"s11", nullptr, "word-detail.report"},
                    {"s9", nullptr, "word-detail.edit"},
                    {"s8", nullptr, "word-detail.cta"},
                    {"s5", nullptr, "word-detail.meta"},
                    {"s6", nullptr, "word-detail.progress"},
                    {"s4", nullptr, "word-detail.examples"},
                    {"s13"},
                }},
        }},
    {"manual.groupWordbooks",
        {
            {"create-wordbook", "book-plus", "manual.createWordbook",
                {
                    {"s1", "/wordbooks/create", "wordbook-form.name"},
                    {"s2", wordbook, "wordbook-detail.add-words"},
                    {"s3"},
                }},
            {"share-wordbook", "share-2", "manual.shareWordbook",
                {
                    {"s1", wordbook, "wordbook-detail.edit"},
                    {"s2"},
                }},
            {"import-wordbook", "download", "manual.importWordbook",
                {
                    {"s1", "/wordbooks", "wordbooks.browse"},
                    {"s2", "/wordbooks/browse", "wordbook-browse.card"},
                    {"s3"},
                }},
            {"idioms", "quote", "manual.idioms",
                {
                    {"s1", "/wordbooks/idioms"},
                    {"s2", nullptr, "idioms.toolbar"},
                    {"s3", nullptr, "idioms.card"},
                }},
            {"study-with-wordbook", "library-big", "manual.studyWithWordbook",
                {
                    {"s1", "/wordbooks/browse", "wordbook-browse.scope"},
                    {"s2", "/wordbooks", "wordbooks.segment"},
                    {"s3", quizSettings, "quiz-settings.pool"},
                    {"s4", wordbook, "wordbook-detail.ask-ai"},
                }},
        }},
    {"manual.groupTools",
        {
            {"basics", "hiragana", "manual.basics",
                {
                    {"s1", "/settings/basics"},
                    {"s2", "/settings/basics/kana/hiragana", "basics.kana"},
                    {"s4", "/settings/basics/romaji"},
                    {"s3", "/settings/basics", "basics.practice"},
                }},
            {"grammar", "book-open", "manual.grammar",
                {
                    {"s1", "/settings/basics/grammar", "grammar.levels"},
                    {"s5", "/settings/basics/grammar/foundation"},
                    {"s2", "/settings/basics/grammar/n5", "grammar.search"},
                    {"s3", "/settings/basics/grammar/n5/demo-grammar-1", "grammar.formation"},
                    {"s4", nullptr, "grammar.examples"},
                }},
            {"quiz-settings", "sliders-horizontal", "manual.quizSettings",
                {
                    {"s1", quizSettings, "quiz-settings.day-start"},
                    {"s2", nullptr, "quiz-settings.daily-cards"},
                    {"s3", nullptr, "quiz-settings.reserve"},
                    {"s4", nullptr, "quiz-settings.types"},
                    {"s5", nullptr, "quiz-settings.writing"},
                    {"s6", nullptr, "quiz-settings.scope"},
                    {"s7", nullptr, "quiz-settings.notify"},
                    {"s8", nullptr, "quiz-settings.follow-up"},
                    {"s9", nullptr, "quiz-settings.order"},
                    {"s10", nullptr, "quiz-settings.time-limit"},
                    {"s11", nullptr, "quiz-settings.leech"},
                    {"s12", nullptr, "quiz-settings.scoring"},
                    {"s13", nullptr, "quiz-settings.save"},
                }},
            {"quiz", "gallery-vertical-end", "manual.quiz",
                {
                    {"s6", "/quiz", "quiz.card"},
                    {"s7", nullptr, "quiz.actions"},
                    {"s9"},
                    {"s10"},
                    {"s8", "/settings", "settings.history"},
                }},
            {"listen", "headphones", "manual.listen",
                {
                    {"s1", "/words", "words.practice"},
                    {"s2", "/settings/read-aloud"},
                    {"s3", "/settings", "settings.history"},
                }},
            {"voice-writing", "volume-2", "manual.voiceWriting",
                {
                    {"s1", "/settings/read-aloud"},
                    {"s5"},
                    {"s2", nullptr, "read-aloud.character"},
                    {"s4", quizSettings, "quiz-settings.writing"},
                }},
        }},
    {"manual.groupAi",
        {
            {"assistant", "sparkles", "manual.assistant",
                {
                    {"keyGuide", assistantSettings},
                    {"s1", nullptr, "ai-model.variants"},
                    {"s2"},
                    {"s7"},
                    {"s8"},
                    {"s3", "/assistant", "assistant.composer"},
                    {"s5", nullptr, "assistant.sessions"},
                    {"s4", word, "word-detail.ask-ai"},
                    {"s6", "/assistant"},
                }},
            {"ai-data", "refresh-cw", "manual.aiData",
                {
                    {"s1", assistantSettings},
                    {"s2"},
                    {"s5"},
                    {"s6"},
                    {"s3", nullptr, "ai-model.privacy"},
                    {"s4", nullptr, "ai-model.privacy"},
                }},
        }},
};

}  // namespace

QList<ManualGroup> manualGroups(const Texts &texts) {
    QList<ManualGroup> worded;
    for (const Group &group : groups) {
        ManualGroup next{.title = texts.at(QString(group.title)).value()};
        for (const Section &section : group.sections) {
            const QString path = section.texts;
            next.sections += ManualSection{.id = section.id,
                .icon = section.icon,
                .title = texts.at(path + ".title").value(),
                .steps = tourOf(texts, path, section.lines)};
        }
        worded += next;
    }
    return worded;
}
