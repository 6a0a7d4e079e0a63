#include "region_lines.h"
#include "domain/scan/wrapped_rows.h"
#include "features/game_ocr/words/game_terms.h"
#include "speaker_names.h"

void RegionLines::clear() {
    latest.clear();
    shown.clear();
}

/// Somebody may answer the same as the speaker before, or begin alike: うん。 うん、そうだね。 Then
/// only the name tells, which is in another region. But where another text has already `replaced`
/// the line while the name still stands, it was fading, and belongs to the speaker before.
void RegionLines::giveToSpeakers(News &news, const QSet<QString> &replaced) {
    if (run_.mode != CaptureMode::live) return;
    QList<CaptureRegion> otherNames;
    for (const CaptureRegion &region : inReadingOrder(run_.profile.regions)) {
        RegionSnapshot &seen = capture_.of(region.id);
        const QString before = latest.value(region.id).text;
        const auto speaker = std::ranges::find_if(
            otherNames, [&](const CaptureRegion &name) { return isNameOf(name, region); });
        const bool wasFading = speaker != otherNames.end() && replaced.contains(region.id) &&
            !replaced.contains(speaker->id);
        if (speaker != otherNames.end() && !before.isEmpty() && !wasFading &&
            !isUncovered(region, news.value(region.id)) && seen.lines.startAnotherLine()) {
            news[region.id] = LineFollower::News::AnotherLine;
            seen.at = std::ranges::max(seen.at, capture_.of(speaker->id).at, {}, &DateTime::moment);
        }
        const QString now = seen.lines.line();
        if (news.value(region.id) == LineFollower::News::AnotherLine && mayBeName(before) &&
            mayBeName(now) && !isSameText(before, now))
            otherNames += region;
    }
}

/// While the game's log covers the lines, they count as hidden.
void RegionLines::hideBelowLog(News &news) {
    using enum LineFollower::News;
    const auto isCovering = [&](const QString &region) {
        const bool isReplaced =
            news[region] == AnotherLine || (news[region] == SameLine && !latest.contains(region));
        return isReplaced && log_.history().isLog(capture_.of(region).lines.line());
    };
    if (run_.mode != CaptureMode::live || std::ranges::none_of(news.keys(), isCovering)) return;
    for (auto &&[region, what] : news.asKeyValueRange()) {
        what = Hidden;
        capture_.of(region).lines.forget();
    }
}

Task<RegionLines::News> RegionLines::record(Run run, News news, QSet<QString> replaced) {
    giveToSpeakers(news, replaced);
    hideBelowLog(news);
    // first, since the next speaker may already be there, who may say the same
    for (const auto &[region, what] : news.asKeyValueRange())
        if (what == LineFollower::News::Hidden) hide(region);
    for (const CaptureRegion &region : inReadingOrder(run_.profile.regions))
        if (news.contains(region.id)) co_await recordRegion(run, region, news[region.id]);
    co_return news;
}

Task<> RegionLines::recordRegion(Run, CaptureRegion region, LineFollower::News news) {
    using enum LineFollower::News;
    RegionSnapshot &seen = capture_.of(region.id);
    const auto isAnswered = [&] { return seen.isAnswered && run_.isReplaced(region); };
    const bool wasAnswered = isAnswered();
    if (!seen.text && !wasAnswered) co_return;  // captured again since
    const QString line = wasAnswered     ? latest.value(region.id).text
        : run_.mode == CaptureMode::live ? seen.lines.line()
                                         : seen.text->text();
    if (news == Hidden || gameOcrTextIdentity(line).isEmpty()) {
        hide(region.id);
        co_return;
    }
    const bool isBetterKnown = news == SameLine && seen.line.source == CaptureMode::ai &&
        line.size() <= seen.line.text.size();
    const OcrObservation *known =
        isUncovered(region, news) ? log_.history().lastLineWith(region.id, line) : nullptr;
    if (known) {
        seen.line = *known;
        co_await takeBackMenu(region);
    } else if (!isBetterKnown && !isBack(region.id, line)) {
        const bool isAgain =
            (news == SameLine && latest.contains(region.id)) || completesLast(region.id, line);
        const OcrObservation saved = co_await save(region, line, run_.mode, isAgain);
        if (isAnswered() && !wasAnswered) co_return;
        seen.line = saved;
        if (!seen.lines.isCovering()) seen.covering.clear();
        else seen.covering += saved;
    }
    seen.heard = line;
    latest[region.id] = seen.line;
}

/// Removes what a menu has shown above a line, also in the place of the speaker's name. Notices and
/// questions that are sentences stay.
Task<> RegionLines::takeBackMenu(CaptureRegion region) {
    static const QString ends = "。．.！!？?」』♪…";
    RegionSnapshot &seen = capture_.of(region.id);
    const auto above = std::ranges::find_if(seen.covering,
        [&](const OcrObservation &line) { return line.at.moment() > seen.line.at.moment(); });
    QList<OcrObservation> menu(above, seen.covering.end());
    seen.covering.erase(above, seen.covering.end());
    menu.removeIf([](const OcrObservation &line) { return ends.contains(line.text.right(1)); });
    if (menu.isEmpty()) co_return;
    const auto opened = menu.first().at.moment(), closed = seen.at.moment();
    QHash<QString, QString> names;  // before, by region
    for (const OcrObservation &line : log_.history().observations) {
        const auto place =
            std::ranges::find(run_.profile.regions, line.regionId, &CaptureRegion::id);
        if (line.runId != run_.id || place == run_.profile.regions.end() ||
            place->id == region.id || !isNameOf(*place, region))
            continue;
        if (line.at.moment() < opened) names[place->id] = line.text;
        else if (line.at.moment() < closed || isSameText(names[place->id], line.text)) menu += line;
    }
    for (const OcrObservation &line : menu) co_await log_.takeBack(line);
}

bool RegionLines::hide(const QString &regionId) {
    if (!latest.remove(regionId)) return false;
    capture_.of(regionId).hiddenAfter = log_.history().lastLineId();
    return true;
}

bool RegionLines::isBack(const QString &regionId, const QString &line) const {
    const RegionSnapshot &seen = *capture_.find(regionId);
    return !latest.contains(regionId) && isSameText(line, seen.heard) &&
        seen.hiddenAfter == log_.history().lastLineId();
}

/// Whether the last line was hidden, or rested long enough to count, before it was complete: 「俺…
/// While its last letters fade in, it may even get a little shorter. But another line may begin
/// alike, as with its speaker: じいさん「
bool RegionLines::completesLast(const QString &regionId, const QString &line) const {
    static const QRegularExpression incomplete("[「『][^」』]*$|[^。．.！!？?」』…]$"),
        mustGoOn("[「『][^」』]+$|[、，,]$"), ended("[。．.！!？?]$");
    const qsizetype few = 4;
    const RegionSnapshot &seen = *capture_.find(regionId);
    const QString last = latest.contains(regionId) ? latest[regionId].id : seen.hiddenAfter;
    const QString now = gameOcrTextIdentity(line), before = gameOcrTextIdentity(seen.heard);
    const bool isShorter = before.startsWith(now) && seen.heard.size() - line.size() <= few &&
        line.contains(mustGoOn) && !seen.heard.contains(ended);
    return last == log_.history().lastLineId() && seen.heard.contains(incomplete) &&
        line != seen.heard && (now.startsWith(before) || isShorter);
}

/// Whether a menu was closed that has covered the line. A name is recorded again, since what was
/// read in the menu doesn't belong to it.
bool RegionLines::isUncovered(const CaptureRegion &region, LineFollower::News news) const {
    const LineFollower &lines = capture_.find(region.id)->lines;
    const bool isName = mayBeName(lines.line()) &&
        std::ranges::any_of(run_.profile.regions, [&](const CaptureRegion &line) {
            return line.id != region.id && isNameOf(region, line);
        });
    return !isName && news == LineFollower::News::AnotherLine && lines.isUncovered();
}

Task<OcrObservation> RegionLines::save(
    const CaptureRegion &region, const QString &text, CaptureMode source, bool isAgain) {
    const RegionSnapshot &seen = capture_.of(region.id);
    return log_.save(
        {.id = newGameProfileId() + '-' + region.id,
            .runId = run_.id,
            .regionId = region.id,
            .regionLabel = region.label,
            .text = text,
            .source = source,
            .frameKey = seen.key + seen.lines.place(),
            .at = isAgain ? seen.line.at : seen.at,
            .isNew = log_.history().isNew(region.id, text),
            .replacesLast = source == CaptureMode::live ? std::optional(isAgain) : std::nullopt},
        text.isEmpty() ? QByteArray() : seen.file);
}

/// Whether there is only the name of a speaker, whose line has no words: ……。
bool RegionLines::isSilent() const {
    if (shown.size() != 1 || !mayBeName(shown.first().text)) return false;
    const auto name = std::ranges::find(run_.profile.regions, shown.firstKey(), &CaptureRegion::id);
    return std::ranges::any_of(run_.profile.regions, [&](const CaptureRegion &region) {
        const RegionSnapshot *seen = capture_.find(region.id);
        return region.id != name->id && isNameOf(*name, region) && seen && seen->text &&
            !seen->text->rows.isEmpty();
    });
}

/// Joins the texts of all regions. Where the last row of one would seem to go on in the next one,
/// as in 日 本, there is an empty row between them.
static QString joined(const QStringList &texts) {
    QString scene = texts.first();
    for (const QString &text : texts.sliced(1)) {
        const QString apart = joinWrappedRows(scene) + '\n' + joinWrappedRows(text);
        scene += joinWrappedRows(scene + '\n' + text) == apart ? "\n" : "\n\n";
        scene += text;
    }
    return scene;
}

QString RegionLines::scene() const {
    QStringList texts;
    for (const CaptureRegion &region : run_.profile.regions) {
        const OcrObservation line = shown.value(region.id);
        const QString aiText = log_.history().attempts.value(line.id).text;
        if (!line.id.isEmpty()) texts += aiText.isEmpty() ? line.text : aiText;
    }
    return texts.isEmpty() || isSilent() ? QString() : joined(texts);
}
