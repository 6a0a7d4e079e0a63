#pragma once
#include "app.h"
#include "core/view_model.h"
#include "l10n/texts.h"
#include <QDir>

struct GalleryState {
    VALUE(GalleryState)
    QML_VALUE_TYPE(galleryState)
    FIELD(QStringList, pages);
    FIELD(QString, page);
    FIELD(bool, english) = false;
    FIELD(bool, bare) = false;  // without controls, for screenshots
};

/// The displayed page and language.
class Gallery : public ViewModel {
    VIEW_MODEL(GalleryState)
public:
    explicit Gallery(Texts &texts) : ViewModel(Ready), texts_(texts) {
        const QStringList pages =
            QDir(":/Quelta/Gallery").entryList({"*.qml"}).replaceInStrings(".qml", "");
        publish({.pages = pages, .page = pages.first()});
    }
    Q_INVOKABLE void show(const QString &page) {
        change([&](auto &s) { s.page = page; });
    }
    Q_INVOKABLE void speak(bool english) {
        texts_.setLocale(english ? AppLocale::en : AppLocale::ko);
        change([&](auto &s) { s.english = english; });
    }
    void showBare() {
        change([](auto &s) { s.bare = true; });
    }

private:
    Texts &texts_;
};
