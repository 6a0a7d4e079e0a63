#pragma once
#include <QObject>

/// Counts switches to the assistant's tab from other tabs.
class AssistantTabEntry : public QObject {
    Q_OBJECT
public:
    int bump() {
        emit entered(++entries_);
        return entries_;
    }

signals:
    void entered(int times);

private:
    int entries_ = 0;
};
