#pragma once
#include "region_assistant.h"
#include "region_lines.h"

/// What the learner's language model reads in the regions: its texts improve the lines of this
/// device or replace them, as far as these are still shown.
class RegionAnswers : public QObject {
    Q_OBJECT
public:
    RegionAnswers(const RegionRun &run, RegionCapture &capture, RegionLines &lines, CaptureLog &log,
        RegionAssistant &assistant)
        : run_(run), capture_(capture), lines_(lines), log_(log), assistant_(assistant) {}

    /// Sends the image of a region once it has stopped changing, since games often display text
    /// character by character. Doesn't delay the recognition: a response may take minutes.
    Task<> askIfWorthIt(Run run, CaptureRegion region);
    /// Sends the current image of a region. Returns whether the answer is to be shown.
    Task<bool> askNow(Run run, CaptureRegion region);
    /// Ends with `cancel`. Requests may outlast the run of the recognition.
    Run questions() const { return questions_.running(); }
    /// Cancels all requests, and forgets their errors.
    void cancel();

signals:
    void arrived(bool isToBeShown);
    void failed(const QString &code);

private:
    Task<> improve(Run run, OcrObservation line, QByteArray file);
    Task<bool> replace(
        Run run, OcrObservation line, RegionSnapshot asked, QByteArray file, bool automatic);
    Task<> tellAfter(Task<bool> answer) { emit arrived(co_await answer); }

    const RegionRun &run_;
    RegionCapture &capture_;
    RegionLines &lines_;
    CaptureLog &log_;
    RegionAssistant &assistant_;
    LatestOnly questions_;
};
