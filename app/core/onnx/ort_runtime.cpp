#include "ort_runtime.h"
#include <numeric>

constexpr uint32_t apiVersion = 17;

/// Indices into the function table `OrtApi`, which are stable across versions.
enum OrtRuntime::Function : int {
    GetErrorMessage = 2,
    CreateEnv = 3,
    CreateSession = 7,
    Run = 9,
    CreateSessionOptions = 10,
    SetSessionGraphOptimizationLevel = 23,
    SetIntraOpNumThreads = 24,
    CreateTensorWithDataAsOrtValue = 49,
    GetTensorMutableData = 51,
    GetDimensionsCount = 61,
    GetDimensions = 62,
    GetTensorTypeAndShape = 65,
    CreateCpuMemoryInfo = 69,
    ReleaseEnv = 92,
    ReleaseStatus = 93,
    ReleaseMemoryInfo = 94,
    ReleaseSession = 95,
    ReleaseValue = 96,
    ReleaseTensorTypeAndShapeInfo = 99,
    ReleaseSessionOptions = 100,
};

/// Throws if the function returns a status. All functions of the table return one, or null.
template <class... Arguments>
void OrtRuntime::call(Function function, Arguments... arguments) const {
    void *status = reinterpret_cast<void *(*)(Arguments...)>(functions_[function])(arguments...);
    if (!status) return;
    const Handle failure(status, releaseWith(ReleaseStatus));
    throw OrtException(
        reinterpret_cast<const char *(*)(void *)>(functions_[GetErrorMessage])(status));
}

/// Calls a function that returns a new object through its last argument.
template <class... Arguments>
OrtRuntime::Handle OrtRuntime::make(
    Function function, Function release, Arguments... arguments) const {
    void *made = nullptr;
    call(function, arguments..., &made);
    return Handle(made, releaseWith(release));
}

OrtRuntime::OrtRuntime(const QString &library) : library_(library) {
    struct Base {
        void *const *(*functions)(uint32_t version);
    };
    const auto base = reinterpret_cast<const Base *(*)()>(library_.resolve("OrtGetApiBase"));
    if (!base) throw OrtException(library_.errorString().toStdString());
    functions_ = base()->functions(apiVersion);
    if (!functions_) throw OrtException("runtime does not serve API 17");
    const int onlyErrors = 3, arena = 1, usual = 0;
    environment_ = make(CreateEnv, ReleaseEnv, onlyErrors, "quelta");
    memory_ = make(CreateCpuMemoryInfo, ReleaseMemoryInfo, arena, usual);
}

OrtSession::OrtSession(const OrtRuntime &runtime, const QString &model, int threads)
    : runtime_(runtime) {
    const int everyOptimization = 99;
    const auto options =
        runtime.make(OrtRuntime::CreateSessionOptions, OrtRuntime::ReleaseSessionOptions);
    runtime.call(OrtRuntime::SetIntraOpNumThreads, options.get(), threads);
    runtime.call(OrtRuntime::SetSessionGraphOptimizationLevel, options.get(), everyOptimization);
    session_ = runtime.make(OrtRuntime::CreateSession, OrtRuntime::ReleaseSession,
        runtime.environment_.get(), model.toUtf8().constData(), options.get());
}

OrtFloatTensor OrtSession::run(const std::vector<OrtInput> &inputs, const char *output) const {
    std::vector<OrtRuntime::Handle> tensors;
    std::vector<const char *> names;
    std::vector<void *> values;
    for (const auto &[name, shape, data] : inputs) {
        std::visit(
            [&]<class Number>(const std::vector<Number> &numbers) {
                const int type = std::is_same_v<Number, float> ? 1 : 7;
                void *first = const_cast<Number *>(numbers.data());  // inputs are never modified
                tensors.push_back(runtime_.make(OrtRuntime::CreateTensorWithDataAsOrtValue,
                    OrtRuntime::ReleaseValue, runtime_.memory_.get(), first,
                    numbers.size() * sizeof(Number), shape.data(), shape.size(), type));
            },
            data);
        names.push_back(name);
        values.push_back(tensors.back().get());
    }
    const void *usualOptions = nullptr;
    const auto answer = runtime_.make(OrtRuntime::Run, OrtRuntime::ReleaseValue, session_.get(),
        usualOptions, names.data(), values.data(), values.size(), &output, size_t(1));
    return read(answer.get());
}

OrtFloatTensor OrtSession::read(void *value) const {
    const auto info = runtime_.make(
        OrtRuntime::GetTensorTypeAndShape, OrtRuntime::ReleaseTensorTypeAndShapeInfo, value);
    size_t dimensions = 0;
    runtime_.call(OrtRuntime::GetDimensionsCount, info.get(), &dimensions);
    std::vector<int64_t> shape(dimensions);
    runtime_.call(OrtRuntime::GetDimensions, info.get(), shape.data(), dimensions);
    const float *data = nullptr;
    runtime_.call(OrtRuntime::GetTensorMutableData, value, &data);
    return {shape,
        {data, data + std::accumulate(shape.begin(), shape.end(), int64_t(1), std::multiplies())}};
}
