/*
 * Times `importQuizFile` on a generated quiz that is written once, before the timing; each round
 * imports the same file into the same folder.
 */
#include "tests/support/files/TemporaryFolder.h"
#include "tools/trivia/ImportCommand.h"

#include <benchmark/benchmark.h>

#include <sstream>

namespace tessarine::test {
namespace {

/// From the file to the committed tables: 100,000 questions in 20,000 categories are to take 2.5 s at most.
void importQuiz(benchmark::State& state) {
    std::ostringstream quiz;
    quiz << R"({"type": "Quiz", "localeList": ["en", "de"], "data": [)";
    for (int number = 0; number < state.range(0); ++number) {
        // Even numbers are English, odd ones German. The remainder spreads the questions evenly:
        // of 100,000, numbers 0, 20,000, 40,000, 60,000 and 80,000 share "Category 0". An argument
        // below 5 would divide by zero.
        quiz << (number > 0 ? "," : "") << R"({"objectId": "q)" << number << R"(", "locale": ")"
             << (number % 2 == 0 ? "en" : "de") << R"(", "question": "Which of these four is the right answer?", )"
             << R"("answers": ["One", "Two", "Three", "Four"], "difficulty": 2, "category": ["Category )"
             << number % (state.range(0) / 5) << "\"]}";
    }
    const TemporaryFolder folder;
    // The ending closes the list and the object that the first line opened.
    const std::filesystem::path file = folder.write("quiz.json", quiz.str() + "]}");
    std::ostringstream output;
    for (auto _ : state) {
        if (!trivia::importQuizFile(file, folder.path(), output))
            state.SkipWithError("the import failed");
    }
}
BENCHMARK(importQuiz)->Arg(100'000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::test
