#include "formula_renderer.h"
#include <QFile>
#include <QJSEngine>
#include <QLoggingCategory>
#include <QRegularExpression>
#include <condition_variable>
#include <thread>

using namespace std::chrono_literals;

/// Suppresses warnings about variables that the script uses before their declaration.
static std::unique_ptr<QJSEngine> loadScript() {
    static const auto usual = QLoggingCategory::installFilter(nullptr);
    QLoggingCategory::installFilter([](QLoggingCategory *category) {
        usual(category);
        if (category->categoryName() == QLatin1String("qt.qml.compiler"))
            category->setEnabled(QtWarningMsg, false);
    });
    auto engine = std::make_unique<QJSEngine>();
    QFile script(QCoreApplication::applicationDirPath() + "/formulas/mathjax.js");
    if (!script.open(QFile::ReadOnly)) qWarning("The formula renderer's script is missing");
    engine->evaluate("var globalThis = this");
    engine->evaluate(QString::fromUtf8(script.readAll()));
    QLoggingCategory::installFilter(usual);
    return engine;
}

namespace {

/// Interrupts the script after a timeout or at the end of the program.
class Deadline {
public:
    Deadline(QJSEngine &script, std::stop_token end)
        : end_(std::move(end), [&script] { script.setInterrupted(true); }),
          clock_([&script](std::stop_token done) {
              std::mutex mutex;
              std::unique_lock lock(mutex);
              std::condition_variable_any silence;
              silence.wait_for(lock, done, 5s, [] { return false; });
              if (!done.stop_requested()) script.setInterrupted(true);
          }) {}

private:
    std::stop_callback<std::function<void()>> end_;
    std::jthread clock_;
};

}  // namespace

/// The script that renders TeX. It is large and only used by one thread.
class TexScript {
public:
    Formula read(const QString &tex, bool display, const std::stop_token &end);

private:
    QString svgOf(const QString &tex, bool display, const std::stop_token &end);
    std::unique_ptr<QJSEngine> engine_;
};

QString TexScript::svgOf(const QString &tex, bool display, const std::stop_token &end) {
    if (!engine_) engine_ = loadScript();
    const Deadline deadline(*engine_, end);
    return engine_->globalObject().property("pictureOf").call({tex, display}).toString();
}

Formula TexScript::read(const QString &tex, bool display, const std::stop_token &end) {
    const QString svg = svgOf(tex, display, end);
    if (engine_->isInterrupted()) engine_.reset();  // undefined state
    if (!svg.startsWith("<svg") || svg.contains("data-mjx-error")) return {};
    // converts ex to em
    const auto measure = [&](const char *pattern) {
        return 0.442 * QRegularExpression(pattern).match(svg).captured(1).toDouble();
    };
    const Formula formula{svg.toUtf8(), measure("width=\"([\\d.]+)ex"),
        measure("height=\"([\\d.]+)ex"), measure("vertical-align: -([\\d.]+)ex")};
    return std::max(formula.width, formula.height) > 200 ? Formula()
                                                         : formula;  // too large to display
}

FormulaRenderer &FormulaRenderer::all() {
    static auto *formulas = new FormulaRenderer;
    // deleted after the event loop, since running tasks still use it
    static const bool ends = (qAddPostRoutine([] { delete formulas; }), true);
    Q_UNUSED(ends)
    return *formulas;
}

FormulaRenderer::FormulaRenderer() : script_([] { return new TexScript; }) {}
FormulaRenderer::~FormulaRenderer() = default;

const Formula *FormulaRenderer::find(const QString &tex, bool display) {
    if (!known_.contains({tex, display})) draw(tex, display).detach();
    const auto &found = *known_[{tex, display}];
    return found ? &*found : nullptr;
}

Task<> FormulaRenderer::draw(QString tex, bool display) {
    known_.insert({tex, display}, new std::optional<Formula>);
    const auto drawing = co_await script_.run(
        [=, end = end_.get_token()](TexScript &script) { return script.read(tex, display, end); });
    known_.insert({tex, display}, new std::optional(drawing));
    if (!throttle_.isActive()) throttle_.start();
}
