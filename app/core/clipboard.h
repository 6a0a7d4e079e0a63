#pragma once
#include <QUrl>

class QMimeData;

/// The image of a clipboard, in its own format. Empty if there is none.
QByteArray copiedPicture(const QMimeData &copied);

/// The text of a clipboard. Readings above the words of a web page, which browsers put behind them,
/// are in brackets: 学校(がっこう) rather than 学校がっこう.
QString copiedText(const QMimeData &copied);

/// The files of a clipboard, whose text is only their paths. Empty for links to web pages.
QList<QUrl> copiedFiles(const QMimeData &copied);
