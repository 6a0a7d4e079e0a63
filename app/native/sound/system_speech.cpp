#include "system_speech.h"
#include "core/background.h"
#include "native/sound/spoken_reading.h"
#include <QFileInfo>
#include <QProcess>

/// Runs a program with `text` as its input and returns its output.
static QByteArray run(
    const QString &program, const QStringList &arguments, const QString &text = {}) {
    QProcess process;
    process.start(program, arguments);
    process.write(text.toUtf8());
    process.closeWriteChannel();
    if (!process.waitForFinished() || process.exitCode() != 0)
        throw std::runtime_error(qPrintable(program + ": " + process.errorString()));
    return process.readAllStandardOutput();
}

/// Runs Open JTalk, which reads a single line. Returns the output of the option `wanted`.
static QByteArray runOpenJTalk(const QStringList &wanted, const QString &text) {
    static const QString sound = QCoreApplication::applicationDirPath() + "/voices/mei.htsvoice";
    return run("open_jtalk",
        QStringList{"-x", "/var/lib/mecab/dic/open-jtalk/naist-jdic", "-m", sound} + wanted,
        text.simplified());
}

Task<QByteArray> SystemSpeech::synthesize(const QString &text, const QString &voice, double rate) {
    const double speed = rate / 0.5;
    if (!voice.startsWith("ja", Qt::CaseInsensitive)) {
        const QString wordsPerMinute = QString::number(qRound(175 * speed));
        // The signs of a meaning would be read by their English names, even in Korean.
        const QString said = QString(text).replace('~', ' ').replace('/', ", ");
        return inBackground([=] {
            return run(
                "espeak-ng", {"-v", voice, "-s", wordsPerMinute, "--stdin", "--stdout"}, said);
        });
    }
    return inBackground(
        [=] { return runOpenJTalk({"-r", QString::number(speed), "-ow", "/dev/stdout"}, text); });
}

Task<QString> SystemSpeech::textReadAs(const QString &reading, const QString &text) {
    // Open JTalk can't analyze without synthesizing, so we use its fastest settings.
    return inBackground([=] {
        return ::textReadAs(reading, text,
            QString::fromUtf8(runOpenJTalk({"-r", "10", "-ot", "/dev/stdout"}, text)));
    });
}

Task<QList<TtsVoice>> SystemSpeech::voices(const QString &language) {
    return inBackground([=] {
        auto voices = selectableVoices(QString::fromUtf8(run("espeak-ng", {"--voices"})), language);
        // eSpeak NG also lists MBROLA voices whose data is not installed.
        voices.removeIf([](const TtsVoice &voice) {
            return voice.identifier.startsWith("mb/mb-") &&
                !QFileInfo::exists("/usr/share/mbrola/" + voice.identifier.mid(6));
        });
        return voices;
    });
}
