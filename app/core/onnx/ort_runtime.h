#pragma once
#include <QLibrary>
#include <memory>
#include <stdexcept>
#include <variant>
#include <vector>

/// An error reported by ONNX Runtime.
struct OrtException : std::runtime_error {
    explicit OrtException(const std::string &message)
        : std::runtime_error("OrtException: " + message) {}
};

/// Input tensor in row-major order.
struct OrtInput {
    const char *name;
    std::vector<int64_t> shape;
    std::variant<std::vector<float>, std::vector<int64_t>> data;
};

struct OrtFloatTensor {
    std::vector<int64_t> shape;
    std::vector<float> data;
};

/// ONNX Runtime, which runs neural networks. Loaded from its library at run time.
class OrtRuntime {
public:
    explicit OrtRuntime(const QString &library);

private:
    friend class OrtSession;
    enum Function : int;
    struct Release {
        void (*release)(void *);
        void operator()(void *thing) const { release(thing); }
    };
    using Handle = std::unique_ptr<void, Release>;

    template <class... Arguments> void call(Function function, Arguments... arguments) const;
    template <class... Arguments> Handle make(
        Function function, Function release, Arguments... arguments) const;
    Release releaseWith(Function function) const {
        return {reinterpret_cast<void (*)(void *)>(functions_[function])};
    }

    QLibrary library_;
    void *const *functions_ = nullptr;
    Handle environment_, memory_;
};

/// A loaded model.
class OrtSession {
public:
    OrtSession(const OrtRuntime &runtime, const QString &model, int threads);
    OrtFloatTensor run(const std::vector<OrtInput> &inputs, const char *output) const;

private:
    OrtFloatTensor read(void *value) const;
    const OrtRuntime &runtime_;
    OrtRuntime::Handle session_;
};
