#include "devserver/routes/routes.h"
#include <QFile>

namespace dev {

/// Placeholder files. The model of the characters is only large enough to make the progress
/// visible.
static std::string fileNamed(const std::string &name) {
    if (name == "0.vvm") return std::string(20 << 20, 'v');
    QFile file(QString::fromStdString(":/devserver/voices/" + name));
    if (name.find('/') != name.npos || !file.open(QIODevice::ReadOnly))
        throw HttpError{404, "NOT_FOUND", "There is no such file."};
    return file.readAll().toStdString();
}

/// Supports resuming with a range.
static Response voiceFile(Call &call) {
    std::string file = fileNamed(call.text("file"));
    const std::string range = call.request.header("range");
    const size_t from = range.starts_with("bytes=") ? std::stoull(range.substr(6)) : 0;
    if (from >= file.size()) return Response(416);
    Response answer(range.empty() ? 200 : 206, "", "application/octet-stream");
    answer.length = file.size() - from;
    const size_t size = std::max<size_t>(file.size() / 100, 1);
    for (size_t at = from; at < file.size(); at += size)
        answer.stream.push_back({file.substr(at, size), call.backend.options.writingPause});
    return answer;
}

/// Redirects, as servers of large files do.
static Response sendOn(Call &call) {
    Response answer(302);
    answer.headers = {{"Location", "/files/" + call.text("file")}};
    return answer;
}

std::vector<Route> voiceRoutes() {
    return {
        {"GET", "/voices/{pack}/{file}", sendOn, true}, {"GET", "/files/{file}", voiceFile, true}};
}

}  // namespace dev
