/*
 * Checks that an unticked box silences later questions only if the question was also agreed to.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/Questions.h"

namespace tessarine {
namespace {

/// Unticks the box of each question, and gives this answer.
struct Unticking : Prompts {
    Answer answer = Answer::Cancel;
    int questions = 0;

    Answer ask(const Prompt& prompt) override {
        ++questions;
        *prompt.checked = false;
        return answer;
    }
};

TEST(Questions, AreSilencedOnlyByThoseWhoAgree) {
    Unticking user;
    bool keepAsking = true;
    const auto mayGoOn = [&] { return askToContinueUnlessSilenced(user, "All will be lost.", keepAsking); };
    // Both calls are refused, so || reaches the second: two questions, and the box stays in force.
    EXPECT_FALSE(mayGoOn() || mayGoOn());
    user.answer = Answer::Ok;
    EXPECT_TRUE(mayGoOn() && mayGoOn());
    // Two refusals and one consent make three; the last call passes without a question.
    EXPECT_EQ(user.questions, 3);
}

} // namespace
} // namespace tessarine
