#include "plugin/cabinet/LineReader.h"
#include "plugin/cabinet/ServerMessages.h"
#include "tests/fuzz/targets/Targets.h"
#include "tools/trivia/GTriviaImport.h"

#include <gtest/gtest.h>

#include <sstream>

namespace tessarine::fuzz {

void cabinet(std::string_view input) {
    plugin::Round round;
    plugin::LineReader reader([&](std::string_view line) {
        plugin::onServerMessage(round, line);
        const RVPEvent& event = round.events.takeNext();
        EXPECT_EQ(event.text1[RVP_TEXT_SIZE - 1], '\0');
        EXPECT_EQ(event.options[RVP_OPTION_COUNT - 1][RVP_TEXT_SIZE - 1], '\0');
    });
    reader.add(input.substr(0, input.size() / 2));
    reader.add(input.substr(input.size() / 2));
    reader.takeRest();
}

void quiz(std::string_view input) {
    const Result<trivia::Quiz> read = trivia::readQuiz(input);
    if (!read)
        return;
    Result<sql::Database> database = sql::Database::open(":memory:", sql::Database::Mode::Create);
    ASSERT_TRUE(database->execute("CREATE TABLE Models (ID)"));
    std::ostringstream output;
    EXPECT_TRUE(trivia::GTriviaImport(*database, output).run(*read)) << output.str();
    EXPECT_TRUE(database->execute("SELECT * FROM Models"));
}

} // namespace tessarine::fuzz
