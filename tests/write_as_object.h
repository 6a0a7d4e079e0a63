#pragma once
#include <QJSValue>
#include <QMetaProperty>

/// Lets a page write a value of C++ as an object: `word: ({ term: "猫" })`.
template <class Value>
void writeAsObject() {
    QMetaType::registerConverter<QJSValue, Value>([](const QJSValue &object) {
        Value value{};
        const QMetaObject &fields = Value::staticMetaObject;
        for (int i = 0; i < fields.propertyCount(); ++i) {
            const QMetaProperty field = fields.property(i);
            if (object.hasProperty(field.name()))
                field.writeOnGadget(&value, object.property(field.name()).toVariant());
        }
        return value;
    });
}
