#include "ocr_service.h"
#include "core/japanese.h"
#include "core/lazy_library.h"
#include "core/picture.h"
#include <QDeadlineTimer>
#include <QRegularExpression>

OcrService::OcrService(HostChannels &channels, std::chrono::milliseconds timeLimit)
    : timeLimit_(timeLimit), reader_([] {
          return resolveFunction<OcrEngine *()>("picture_reader", "createOcrEngine")();
      }) {
    channels.registerMethod(
        "quelta/ocr", "recognize", [this](const QVariantMap &arguments, std::stop_token stop) {
            return recognize(arguments["bytes"].toByteArray(), stop);
        });
}

/// Whether a sentence may go on in the next column, as in a speech bubble: もう間に合／わない. The
/// columns of a menu are further apart.
static bool goesOn(const OcrLine &column, const OcrLine &next) {
    static const QRegularExpression unfinished("[^。!?」』]$"), rest("^[ぁ-ん]");
    const double letter = std::max(column.box.width(), next.box.width()),
                 apart = column.box.center().x() - next.box.center().x();
    return column.column && next.column && apart > 0 && apart < 2.8 * letter &&
        std::abs(column.box.top() - next.box.top()) < 1.5 * letter &&
        column.text.contains(unfinished) && next.text.contains(rest);
}

static QList<OcrLine> withJoinedColumns(const QList<OcrLine> &lines) {
    QList<OcrLine> joined;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (i && goesOn(lines[i - 1], lines[i])) joined.last().text += lines[i].text;
        else joined += lines[i];
    }
    return joined;
}

static bool isHangul(QChar c) { return c.script() == QChar::Script_Hangul; }

static bool isLatin(QChar c) { return c.script() == QChar::Script_Latin; }

/// Whether it may be the Korean or English meaning of a word.
static bool isMeaning(const OcrLine &line) {
    return std::ranges::any_of(line.text, isHangul) ||
        (std::ranges::any_of(line.text, isLatin) && std::ranges::none_of(line.text, isJapanese));
}

/// Whether the next line is in the same row of a table.
static bool isBeside(const OcrLine &line, const OcrLine &next) {
    return next.box.left() > line.box.center().x() &&
        std::abs(next.box.center().y() - line.box.center().y()) < next.box.height();
}

/// Joins the words of a list with the meanings in their rows, in either order.
static QList<OcrLine> withMeaningsBeside(const QList<OcrLine> &lines) {
    const auto endOf = [&](auto cell, bool meaning) {
        while (cell != lines.end() && isMeaning(*cell) == meaning && isBeside(cell[-1], *cell))
            ++cell;
        return cell;
    };
    QList<OcrLine> joined;
    for (auto first = lines.begin(); first != lines.end();) {
        const bool meaning = isMeaning(*first);
        const auto other = endOf(first + 1, meaning), end = endOf(other, !meaning);
        joined += *first;
        for (auto cell = first + 1; cell != end; ++cell) {
            if (other == end) joined += *cell;
            else joined.last().text += '\t' + cell->text;
        }
        first = end;
    }
    return joined;
}

static bool isRightBelow(const OcrLine &line, const OcrLine &above) {
    if ((line.text + above.text).contains('\t')) return false;  // rows of a table
    const QPointF step = line.box.topLeft() - above.box.topLeft();
    const double letter = above.box.height();
    return std::abs(step.x()) < letter && step.y() > 0.5 * letter && step.y() < 2.2 * letter;
}

/// Joins the words of a list with the meanings below them.
static QList<OcrLine> withMeaningsBelow(const QList<OcrLine> &lines) {
    QList<OcrLine> joined;
    for (const OcrLine &line : lines) {
        const auto word = std::find_if(joined.rbegin(), joined.rend(), [&](const OcrLine &above) {
            return isMeaning(line) && !isMeaning(above) && isRightBelow(line, above);
        });
        if (word == joined.rend()) joined += line;
        else word->text += '\t' + line.text;
    }
    return joined;
}

Task<QVariant> OcrService::recognize(QByteArray file, std::stop_token stop) {
    const QImage picture = co_await inBackground([file] { return decodePicture(file); });
    const auto lines = withJoinedColumns(co_await readAnyWayUp(picture, stop));
    co_return toMessage(withMeaningsBelow(withMeaningsBeside(lines)));
}

/// Whether this isn't only scenery, or text on its side, that looks like a few letters.
static bool isText(const QList<OcrLine> &lines) {
    double letters = 0, sure = 0;
    for (const OcrLine &line : lines) {
        const auto known = double(
            std::ranges::count_if(line.text, [](QChar c) { return isJapanese(c) || isHangul(c); }));
        letters += known;
        sure += known * line.confidence;
    }
    return letters > 0 && sure >= 0.8 * letters;
}

/// Not every photo that lies on its side has an orientation in its file.
Task<QList<OcrLine>> OcrService::readAnyWayUp(QImage picture, std::stop_token stop) {
    const QList<OcrLine> upright = co_await read(picture, stop, OcrMode::WithKorean);
    if (isText(upright)) co_return upright;
    for (const int angle : {90, 270, 180}) {
        if (stop.stop_requested()) break;
        const QImage turned =
            co_await inBackground([=] { return picture.transformed(QTransform().rotate(angle)); });
        const QList<OcrLine> lines = co_await read(turned, stop, OcrMode::WithKorean);
        if (isText(lines)) co_return lines;
    }
    co_return upright;
}

Task<QList<OcrLine>> OcrService::read(QImage picture, std::stop_token stop, OcrMode mode) {
    if (picture.isNull()) co_return {};
    try {
        co_return co_await reader_.run([=, end = end_.get_token(), timeLimit = timeLimit_](
                                           OcrEngine &reader) {
            const QDeadlineTimer limit(timeLimit);
            const auto lines = reader.read(
                picture,
                [&] { return limit.hasExpired() || stop.stop_requested() || end.stop_requested(); },
                mode);
            if (lines.isEmpty() && limit.hasExpired()) throw ChannelFailure("ocr_timeout");
            return lines;
        });
    } catch (const ChannelFailure &) { throw; } catch (const JapaneseUnavailable &) {
        throw ChannelFailure("japanese_unavailable");
    } catch (const std::exception &) { unhandledFailure(std::current_exception()); }
    throw ChannelFailure("recognition_failed");
}

QVariantList toMessage(const QList<OcrLine> &lines) {
    QVariantList message;
    for (const OcrLine &line : lines)
        message += QVariantMap{{"text", line.text}, {"confidence", line.confidence}};
    return message;
}
