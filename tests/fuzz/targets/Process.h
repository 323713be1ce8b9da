#pragma once

namespace tessarine::fuzz {

/// Gives a fuzzer the surroundings that a test program has. `argc` must outlive the fuzzing.
void prepareProcess(int& argc, char** argv);

/// libFuzzer knows only crashes, so a failed expectation becomes one.
void abortOnFailure();

} // namespace tessarine::fuzz
