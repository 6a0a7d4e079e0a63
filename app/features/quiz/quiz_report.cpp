#include "quiz_report.h"
#include "domain/quiz/accuracy.h"

int QuizSessionReportStats::accuracy() const { return computeWeightedAccuracy(ratingsOf(*this)); }
