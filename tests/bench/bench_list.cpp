// Opening a list of 10,000 words, compared with 100, and the number of rows redrawn when one word
// changes.
#include "core/rows.h"
#include "data/api/word.h"
#include "kit.h"
#include "l10n/texts.h"
#include "measure.h"
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQuickWindow>

static const char page[] = R"(
import QtQuick
import Quelta.Cards
import Quelta.Kit
ScrollList {
    id: list
    property int drawn: 0
    width: 760; height: 800
    delegate: WordCard { required property var row; word: row; width: list.contentWidth; showMeaning: true; onWordChanged: ++list.drawn }
})";

static QList<WordResponse> words(int count) {
    QList<WordResponse> all;
    for (int i = 0; i < count; ++i)
        all += {.id = QString::number(i),
            .leech = i % 7 == 0,
            .meaning = "to study, to learn " + QString::number(i),
            .reading = "べんきょうする",
            .term = "勉強する"};
    return all;
}

class Bench {
public:
    Bench() : kit_(engine_), component_(&engine_) {
        engine_.provide(texts_);
        component_.setData(page, QUrl("list.qml"));
        window_.resize(760, 800);
        window_.show();
    }

    /// Milliseconds until the words are displayed.
    double opening(int count) {
        const auto all = words(count);
        return quickest([&] {
            Rows<WordResponse> rows(nullptr);
            rows.show(all);
            const auto list = open(rows);
            window_.grabWindow();
        });
    }

    /// The number of rows redrawn after one visible word has changed.
    int drawnAfterOneChange(int count) {
        auto all = words(count);
        Rows<WordResponse> rows(nullptr);
        rows.show(all);
        const auto list = open(rows);
        window_.grabWindow();
        const int before = list->property("drawn").toInt();
        all[3].meaning = "to work hard";
        rows.show(all);
        window_.grabWindow();
        return list->property("drawn").toInt() - before;
    }

private:
    std::unique_ptr<QQuickItem> open(RowModel &rows) {
        std::unique_ptr<QQuickItem> list(
            qobject_cast<QQuickItem *>(component_.createWithInitialProperties(
                {{"model", QVariant::fromValue<QObject *>(&rows)}})));
        if (!list) qFatal("%s", qPrintable(component_.errorString()));
        list->setParentItem(window_.contentItem());
        return list;
    }

    AppEngine engine_;
    Texts texts_;
    Kit kit_;
    QQmlComponent component_;
    QQuickWindow window_;
};

int main(int argc, char *argv[]) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication program(argc, argv);
    Bench bench;
    const double few = bench.opening(100), many = bench.opening(10'000);
    compare({"Opening a list of 10,000 words", many}, {"of 100 words", few}, 1.5);
    limit(
        "Rows drawn anew when one of 10,000 words changes:", bench.drawnAfterOneChange(10'000), 1);
}
