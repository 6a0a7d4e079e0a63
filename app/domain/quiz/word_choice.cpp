#include "word_choice.h"

using namespace std::chrono_literals;
using std::chrono::days;

double overdueFactor(const DateTime &nextReview, Moment now) {
    const auto overdue =
        std::chrono::duration_cast<std::chrono::milliseconds>(now - nextReview.moment());
    return overdue < 0ms ? 0.8 : overdue <= days(3) ? 1.0 : overdue <= days(7) ? 1.2 : 1.5;
}
