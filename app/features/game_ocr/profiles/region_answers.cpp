/*
 * Sends pictures of regions to the language model and fits the answers into the lines that the
 * device has recognized. `askIfWorthIt` decides on automatic requests, and `askNow` serves
 * explicit ones. An answer either improves an existing line or, through `replace`, takes its
 * place. The regions can change during each wait, so requests work on copies and compare them with
 * the current state afterwards.
 */
#include "region_answers.h"
#include "features/game_ocr/words/game_terms.h"

void RegionAnswers::cancel() {
    questions_.cancel();
    assistant_.reset();
}

Task<> RegionAnswers::askIfWorthIt(Run, CaptureRegion region) {
    RegionSnapshot &seen = capture_.of(region.id);
    if (!run_.isByAssistant && !assistant_.canReadAutomatically(region)) co_return;
    if (run_.mode == CaptureMode::live && seen.isUnconfirmed()) co_return;
    const OcrObservation line = lines_.latest.value(region.id);
    const bool isNew = seen.pictures.isNew(seen.picture) || run_.mode == CaptureMode::once;
    // A picture that isn't new is asked about again only to improve a line that the assistant
    // already knows.
    if (!isNew && (run_.isReplaced(region) || !assistant_.known(line))) co_return;
    if (run_.isReplaced(region)) {
        // A copy, since `seen` refers to the live snapshot, which may change during the waits
        // below.
        const RegionSnapshot asked = seen;
        const OcrObservation anchor = co_await lines_.save(region, {}, CaptureMode::ai);
        const QByteArray file = co_await imageOfLine(*this, asked.lines, asked.picture, asked.file);
        // Runs under `questions_` rather than the run of the recognition, so only `cancel` ends
        // it.
        tellAfter(replace(questions_.running(), anchor, asked, file, true)).detach();
    } else if ((line.isNew || assistant_.known(line)) &&
        !log_.history().attempts.contains(line.id)) {
        improve(questions_.running(), line,
            co_await imageOfLine(*this, seen.lines, seen.picture, seen.file))
            .detach();
    }
}

/// Adds the text of the language model to a line.
Task<> RegionAnswers::improve(Run, OcrObservation line, QByteArray file) {
    capture_.of(line.regionId).improved = line.id;
    const auto text = co_await assistant_.read(line, file, true);
    RegionSnapshot &seen = capture_.of(line.regionId);
    // A later request may have put its own line here, which must stay marked.
    if (seen.improved == line.id) seen.improved.clear();
    const bool stands = lines_.shown.value(line.regionId).id == line.id;
    emit arrived(text && stands && !seen.isEdited);
}

/// Replaces the line of a region by the one that the language model finds in its image. A late
/// result only goes to the history. Returns whether the line is to be shown.
Task<bool> RegionAnswers::replace(
    Run, OcrObservation line, RegionSnapshot asked, QByteArray file, bool automatic) {
    const QString region = line.regionId;
    bool isNews = false;
    try {
        // what was recorded for the same image
        const bool isRecorded = asked.isAnswered || (asked.text && !asked.isUnconfirmed());
        // The line that the device recorded for this picture, or an empty one if it recorded none.
        const OcrObservation read = isRecorded ? lines_.latest.value(region) : OcrObservation();
        capture_.of(region).improved = read.id;
        const auto text = co_await assistant_.read(line, file, automatic);
        RegionSnapshot &seen = capture_.of(region);
        if (seen.improved == read.id) seen.improved.clear();
        const bool isSame = isNearlySame(asked.picture, seen.picture);
        // An answer still applies if the picture has hardly changed, or if the region still has
        // the line read from it, recognized by its time.
        const auto isCurrent = [&](const QMap<QString, OcrObservation> &lines) {
            return isSame || (!read.id.isEmpty() && lines.value(region).at == read.at);
        };
        const bool stands = isCurrent(lines_.shown);
        if (text && isSame) seen.isAnswered = true;
        // The model found no text, so nothing is saved, and the shown line goes only if the
        // picture is still the same.
        if (text && gameOcrTextIdentity(*text).isEmpty()) {
            isNews = isSame && lines_.hide(region);
            if (isNews) lines_.shown.remove(region);
        } else if (text) {
            line.text = *text;
            line.isNew = log_.history().isNew(region, *text);
            // Keeps the time of the device's line, by which `isCurrent` also recognizes it.
            if (!read.id.isEmpty()) line.at = read.at;
            // Saves a new record only if the text differs from the device's line and isn't one
            // that has come back; otherwise the existing line is used.
            if (isSameText(*text, read.text)) line = read;
            else if (isSame && lines_.isBack(region, *text)) line = seen.line;
            else line = co_await log_.save(line, asked.file);
            isNews = stands && !seen.isEdited;
            // Checked again after saving, and apart from `shown`, because a newer line may have
            // been recorded meanwhile and must not be overwritten.
            if (isCurrent(lines_.latest)) lines_.latest[region] = seen.line = line;
            if (stands) lines_.shown[region] = line;
        }
    } catch (const std::exception &) { emit failed(profileCodeOf(std::current_exception())); }
    co_return isNews;
}

Task<bool> RegionAnswers::askNow(Run run, CaptureRegion region) {
    const RegionSnapshot asked = capture_.of(region.id);
    // Marked as known before the first wait, so that an automatic check doesn't take the same
    // picture for a new one.
    capture_.of(region.id).pictures.know(asked.picture);
    const OcrObservation anchor = co_await lines_.save(region, {}, CaptureMode::ai);
    const QByteArray file = co_await imageOfLine(*this, asked.lines, asked.picture, asked.file);
    co_return co_await replace(run, anchor, asked, file, false);
}
