#pragma once
#include <QObject>

/// Counts how often the learner came to the assistant's tab from another one.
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
