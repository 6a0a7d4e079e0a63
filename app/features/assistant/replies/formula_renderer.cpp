#include "formula_renderer.h"
#include <QFile>
#include <QJSEngine>
#include <QLoggingCategory>
#include <QRegularExpression>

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

/// The script that renders TeX. It is large and only used by one thread.
class TexScript {
public:
    Formula read(const QString &tex, bool display);

private:
    const std::unique_ptr<QJSEngine> engine_ = loadScript();
};

Formula TexScript::read(const QString &tex, bool display) {
    // would take seconds, and a script that is interrupted may crash
    if (tex.size() > 1000) return {};
    const QString svg =
        engine_->globalObject().property("pictureOf").call({tex, display}).toString();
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
    const auto drawing =
        co_await script_.run([=](TexScript &script) { return script.read(tex, display); });
    known_.insert({tex, display}, new std::optional(drawing));
    if (!throttle_.isActive()) throttle_.start();
}
