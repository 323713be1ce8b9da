// What libFuzzer calls. FUZZ_TARGET names the target of this program.

#include "tests/fuzz/main/XmlMutator.h"
#include "tests/fuzz/targets/Process.h"
#include "tests/fuzz/targets/Targets.h"

#include <cstdint>
#include <string>

using namespace tessarine;

// libFuzzer defines this one; it has no header to include.
extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maxSize);

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    fuzz::prepareProcess(*argc, *argv);
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    fuzz::FUZZ_TARGET({reinterpret_cast<const char*>(data), size});
    // A failed expectation does not stop a program by itself, and libFuzzer notices only a crash,
    // so a failure has to become one.
    fuzz::abortOnFailure();
    return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maxSize,
                                               unsigned seed) {
    constexpr unsigned kOneInForBytes = 4;
    std::string text(reinterpret_cast<const char*>(data), size);
    // Every fourth seed changes plain bytes. So does a text without XML to change, or one grown
    // beyond maxSize; data is still untouched then, as only the copy was changed.
    if (seed % kOneInForBytes == 0 || !fuzz::mutateXml(text, seed) || text.size() > maxSize)
        return LLVMFuzzerMutate(data, size, maxSize);
    return text.copy(reinterpret_cast<char*>(data), text.size());
}
