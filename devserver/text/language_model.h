#pragma once

namespace dev {

/// How likely the third of these tokens follows the others, a logarithm. They are numbers by which
/// an input method knows words and their endings; 0 is none.
double likelihood(unsigned first, unsigned second, unsigned third);

/// The token before the first one of a sentence.
unsigned sentenceStart();

}  // namespace dev
