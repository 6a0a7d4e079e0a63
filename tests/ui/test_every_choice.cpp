#include "config/settings.h"
#include "features/assistant/ready_to_ask.h"
#include "native/file_chooser.h"
#include "visible_items.h"
#include <QJSValue>

/// Each option of a page can be chosen. Its value must have the type that the view model expects.
class TestEveryChoice : public QObject {
    Q_OBJECT
    Desktop desktop_;
    FileChooser chooser_{desktop_};
    DevServer server_;
    std::unique_ptr<Learner> learner_;

    static QVariantList optionsOf(const QQuickItem &control) {
        const QVariant options = control.property("options");
        return options.canConvert<QJSValue>() ? options.value<QJSValue>().toVariant().toList()
                                              : options.toList();
    }
    /// The visible controls with options.
    QList<QPointer<QQuickItem>> controls() const {
        QList<QPointer<QQuickItem>> found;
        QList<QQuickItem *> items{learner_->app->view()};
        for (qsizetype i = 0; i < items.size(); ++i) {
            if (!items[i]->isVisible() || !items[i]->isEnabled()) continue;
            if (!optionsOf(*items[i]).isEmpty()) found += items[i];
            items += items[i]->childItems();
        }
        return found;
    }
    bool isSelected(const QString &key) const {
        const QQuickItem *option = learner_->find(key);
        return option &&
            (option->property("selected").toBool() || option->property("current").toBool());
    }

private slots:
    void initTestCase() {
        learner_ = std::make_unique<Learner>(server_, Demo);
        learner_->app->settings->language.set(AppLocale::en).detach();
        readyToAsk(*learner_);
        learner_->resize({1120, 2400});
    }

    void isSelectedAfterwards_data() {
        QTest::addColumn<QString>("page");
        for (const Route &route : learner_->app->router.routes())
            if (!route.page.isEmpty() && route.path.startsWith('/') && !route.path.contains(':'))
                QTest::newRow(qPrintable(route.path)) << route.path;
        QTest::newRow("a wordbook") << "/wordbooks/" +
                QString::fromStdString(server_.rows(
                    "select id from wordbooks where userId in (select userId from reviews)")[0]
                                                                                            ["id"]);
    }
    void isSelectedAfterwards() {
        QFETCH(QString, page);
        learner_->app->router.go(page);
        QVERIFY(waitUntil([&] { return isLoaded(*learner_); }));
        for (const auto &control : controls()) {
            // another provider needs a key of its own
            if (control->objectName() == "ai-provider-row") continue;
            QVariantList options = optionsOf(*control);
            std::ranges::reverse(options);  // the first one hides nothing
            for (const QVariant &option : std::as_const(options)) {
                const QString key = option.toMap()["key"].toString();
                const bool opens = !learner_->find(key);
                if (opens) learner_->press(control->objectName());
                learner_->press(key);
                if (opens) {
                    QTRY_VERIFY2(!learner_->find(key), qPrintable(key));
                    learner_->press(control->objectName());
                    QVERIFY(learner_->sees(key));
                }
                QTRY_VERIFY2(isSelected(key), qPrintable(key));
                if (opens) learner_->pressKey(Qt::Key_Escape);
                if (opens) QTRY_VERIFY(!learner_->find(key));
            }
        }
    }

    void attachesFromEachSource() {
        learner_->app->router.go("/assistant");
        const int depth = learner_->app->router.root()->depth();
        for (const bool photos : {true, false}) {
            QTRY_COMPARE(learner_->app->router.root()->depth(), depth);  // all sheets are closed
            learner_->press("assistant-composer-attach");
            learner_->press(photos ? "assistant-attach-photos" : "assistant-attach-files");
            QTRY_COMPARE(chooser_.opened, photos ? 1 : 2);
            QCOMPARE(chooser_.options["multiple"].toBool(), photos);
        }
    }

    void cleanupTestCase() { learner_.reset(); }
};
QTEST_MAIN(TestEveryChoice)
#include "test_every_choice.moc"
