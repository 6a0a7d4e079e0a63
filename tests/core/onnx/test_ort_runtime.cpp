#include "core/onnx/ort_runtime.h"
#include "native/onnx_library.h"
#include <QtTest>

/// Uses the network for detecting text lines.
class TestOrtRuntime : public QObject {
    Q_OBJECT
private slots:
    void runsModel();
    void reportsErrors();

private:
    static QString beside(const char *file) {
        return QCoreApplication::applicationDirPath() + '/' + file;
    }
    static OrtInput picture(size_t numbers) {
        return {"x", {1, 3, 32, 64}, std::vector<float>(numbers)};
    }
    const OrtRuntime runtime_{onnxLibrary()};
    const OrtSession session_{runtime_, beside("text_lines.onnx"), 1};
    const char *const output_ = "sigmoid_0.tmp_0";
};

void TestOrtRuntime::runsModel() {
    const OrtFloatTensor map = session_.run({picture(3 * 32 * 64)}, output_);
    QCOMPARE(map.shape, (std::vector<int64_t>{1, 1, 32, 64}));
    QCOMPARE(map.data.size(), size_t(32 * 64));
}

void TestOrtRuntime::reportsErrors() {
    QVERIFY_THROWS_EXCEPTION(OrtException, OrtRuntime(beside("text_lines.onnx")));
    QVERIFY_THROWS_EXCEPTION(OrtException, OrtSession(runtime_, onnxLibrary(), 1));
    // fewer values than the shape requires
    QVERIFY_THROWS_EXCEPTION(OrtException, session_.run({picture(3 * 32 * 64 - 1)}, output_));
    QVERIFY_THROWS_EXCEPTION(OrtException, session_.run({picture(3 * 32 * 64)}, "nothing"));
    QVERIFY_THROWS_EXCEPTION(OrtException,
        session_.run({{"x", {1, 3, 32, 64}, std::vector<int64_t>(3 * 32 * 64)}}, output_));
}

QTEST_MAIN(TestOrtRuntime)
#include "test_ort_runtime.moc"
