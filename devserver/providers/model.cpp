#include "devserver/providers/model.h"
#include "devserver/core/content.h"
#include "devserver/core/secrets.h"
#include <QRegularExpression>

namespace dev {

std::vector<std::string> inPieces(const std::string &text) {
    const auto all = QString::fromStdString(text);
    std::vector<std::string> pieces;
    const int lengths[] = {2, 5, 3, 9, 4, 1, 7};  // in characters
    for (qsizetype at = 0; at < all.size();) {
        auto end =
            std::min<qsizetype>(at + lengths[pieces.size() % std::size(lengths)], all.size());
        if (end < all.size() && all[end].isLowSurrogate()) ++end;
        pieces.push_back(all.sliced(at, end - at).toStdString());
        at = end;
    }
    return pieces;
}

std::vector<Passage> passagesOf(const std::string &text) {
    static const QRegularExpression source(R"(([^\n]*?[^\n\s])?\s*\[\[([^|\]]+)\|([^\]]+)\]\])");
    const auto all = QString::fromStdString(text);
    std::vector<Passage> passages;
    qsizetype at = 0;
    for (const auto &match : source.globalMatch(all)) {
        if (match.capturedStart() > at)
            passages.push_back({all.sliced(at, match.capturedStart() - at).toStdString(), {}, {}});
        passages.push_back({match.captured(1).toStdString(), match.captured(2).toStdString(),
            match.captured(3).toStdString()});
        at = match.capturedEnd();
    }
    if (at < all.size()) passages.push_back({all.sliced(at).toStdString(), {}, {}});
    return passages;
}

Response recorded(const std::string &name, std::chrono::milliseconds pause) {
    Response answer(200, {}, "text/event-stream; charset=utf-8");
    const auto events = QByteArray::fromStdString(builtIn(("streams/" + name + ".sse").c_str()));
    for (qsizetype at = 0; at < events.size();) {
        const auto end = events.indexOf("\n\n", at);
        const auto next = end < 0 ? events.size() : end + 2;
        answer.stream.push_back({events.sliced(at, next - at).toStdString(), pause});
        at = next;
    }
    return answer;
}

std::string newName(const char *kind) { return std::string(kind) + "_" + newToken().substr(0, 24); }

}  // namespace dev
