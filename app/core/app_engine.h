#pragma once
#include "qml_cache.h"
#include <QQmlEngine>
#include <typeindex>
#include <unordered_map>

/// The QML engine of an `App`, with the objects that QML accesses as singletons.
class AppEngine : public QQmlEngine {
public:
    AppEngine() {
        [[maybe_unused]] static const bool once = (clearStaleQmlCache(buildFingerprint()), true);
        addImportPath(":/");
    }
    /// The engine that created the object.
    static AppEngine &of(const QObject *object) {
        return *static_cast<AppEngine *>(qmlEngine(object));
    }

    template <class T>
    void provide(T &object) {
        named_[typeid(T)] = &object;
    }
    template <class T>
    T *provided() const {
        const auto found = named_.find(typeid(T));
        return found == named_.end() ? nullptr : static_cast<T *>(found->second);
    }

private:
    std::unordered_map<std::type_index, QObject *> named_;
};

/// Declares the QML singleton `Name`: the object of class `Type` that was passed to `provide`. The
/// name also works as a property type.
#define REGISTER_QML_SINGLETON(Name, Type)                                 \
    struct Name##Singleton {                                               \
        Q_GADGET                                                           \
        QML_FOREIGN(Type)                                                  \
        QML_NAMED_ELEMENT(Name)                                            \
        QML_SINGLETON                                                      \
    public:                                                                \
        static Type *create(QQmlEngine *engine, QJSEngine *) {             \
            Type *it = static_cast<AppEngine *>(engine)->provided<Type>(); \
            QJSEngine::setObjectOwnership(it, QJSEngine::CppOwnership);    \
            return it;                                                     \
        }                                                                  \
    };
