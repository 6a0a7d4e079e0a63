#pragma once
#include <QString>
#include <exception>

/// A short description without personal data: "HTTP 409 DUPLICATE_WORD".
QString describeError(std::exception_ptr failure);
