#pragma once
#include <QStringList>

/// The learner's corrections of misread text. Each holds whenever the game shows the same row
/// again, alone or beside others.
class TextCorrections {
public:
    void learn(const QString &shown, const QString &edited);
    QString corrected(QString text) const;

private:
    // in the order in which they were made, since a correction may be corrected later
    QList<std::pair<QString, QString>> rows_;
};
