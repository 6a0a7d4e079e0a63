// Searching a list of 20,000 words.
#include "domain/words/word_search.h"
#include "measure.h"
#include <QGuiApplication>

int main(int count, char **arguments) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication program(count, arguments);
    QList<WordResponse> words;
    for (int i = 0; i < 20'000; ++i)
        words += {.id = QString::number(i),
            .meaning = "to study, to learn " + QString::number(i),
            .reading = "べんきょうする",
            .tags = {"lesson 1"},
            .term = "勉強する"};
    const Measurement page = pageOfText();
    for (const char *query : {"learn 1999", "べんきょう"})
        compare({QString("Searching 20,000 words for %1").arg(query),
                    quickest([&] { WordSearch(query).matching(words); })},
            page, 6);
}
