/*
 * Runs espeak-ng or open_jtalk as a child process, passes the text through standard input and
 * takes the result from standard output. Synthesis and the list of voices share one helper that
 * blocks until the program ends, so they call it in the background.
 */
#include "system_speech.h"
#include "core/background.h"
#include <QFileInfo>
#include <QProcess>

/// What a program writes after it has read `text`.
static QByteArray run(const QString &program, const QStringList &arguments, const QString &text = {}) {
    QProcess process;
    process.start(program, arguments);
    process.write(text.toUtf8());
    process.closeWriteChannel();
    // By default the wait gives up after 30 seconds, which then throws like a nonzero exit code.
    if (!process.waitForFinished() || process.exitCode() != 0) throw std::runtime_error(qPrintable(program + ": " + process.errorString()));
    return process.readAllStandardOutput();
}

Task<QByteArray> SystemSpeech::synthesize(const QString &text, const QString &voice, double rate) {
    // A rate of 0.5 is the normal speed. 1.0 gives 2, which is 350 words per minute for eSpeak NG.
    const double speed = rate / 0.5;
    if (!voice.startsWith("ja", Qt::CaseInsensitive)) {
        const QString wordsPerMinute = QString::number(qRound(175 * speed));
        return inBackground([=] { return run("espeak-ng", {"-v", voice, "-s", wordsPerMinute, "--stdin", "--stdout"}, text); });
    }
    const QString dictionary = "/var/lib/mecab/dic/open-jtalk/naist-jdic", sound = QCoreApplication::applicationDirPath() + "/voices/mei.htsvoice";
    const QString line = text.simplified();  // it reads no more than one
    return inBackground([=] { return run("open_jtalk", {"-x", dictionary, "-m", sound, "-r", QString::number(speed), "-ow", "/dev/stdout"}, line); });
}

Task<QList<TtsVoice>> SystemSpeech::voices(const QString &language) {
    return inBackground([=] {
        // "mb/mb-en1" stays only if /usr/share/mbrola/en1 exists, as mid(6) cuts off "mb/mb-".
        auto voices = selectableVoices(QString::fromUtf8(run("espeak-ng", {"--voices"})), language);
        // The recorded ones are listed even when their recordings are not installed.
        voices.removeIf([](const TtsVoice &voice) { return voice.identifier.startsWith("mb/mb-") && !QFileInfo::exists("/usr/share/mbrola/" + voice.identifier.mid(6)); });
        return voices;
    });
}
