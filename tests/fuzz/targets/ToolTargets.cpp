/*
 * Fuzz targets for four small tools that share no state: a cabinet's server messages, a quiz
 * import, Java's text conversion and the PVR codec. Each hands the input to its parser and then
 * checks something that must hold for any bytes, such as a terminated text, a length that doesn't
 * grow or a size that survives encoding.
 */
#include "extensions/glue/java/Utf.h"
#include "plugin/cabinet/LineReader.h"
#include "plugin/cabinet/OfflineServer.h"
#include "plugin/cabinet/ServerMessages.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/files/TemporaryFolder.h"
#include "tools/encoders/pvr/PvrFile.h"
#include "tools/trivia/GTriviaImport.h"

#include <gtest/gtest.h>

#include <sstream>

namespace tessarine::fuzz {

void cabinet(std::string_view input) {
    plugin::Round round;
    plugin::LineReader reader([&](std::string_view line) {
        plugin::onServerMessage(round, line);
        // Taken after each line, so the checks see the event as that message left it. The last
        // byte of the first text and of the last option must be zero, however long the server's
        // text was.
        const RVPEvent& event = round.events.takeNext();
        EXPECT_EQ(event.text1[RVP_TEXT_SIZE - 1], '\0');
        EXPECT_EQ(event.options[RVP_OPTION_COUNT - 1][RVP_TEXT_SIZE - 1], '\0');
    });
    // Two pieces make a line straddle the cut, as it may on a connection: 7 bytes come as 3 and 4.
    // `takeRest` then deals with what is still held back.
    reader.add(input.substr(0, input.size() / 2));
    reader.add(input.substr(input.size() / 2));
    reader.takeRest();

    const test::TemporaryFolder folder;
    // The offline server goes on with the round that the messages above have shaped, so it may
    // start from odd values.
    plugin::OfflineServer offline(round);
    offline.usePickValues(folder.write("picks.txt", input).c_str());
    offline.onState(RVP_STATE_WAITING);
}

void quiz(std::string_view input) {
    const Result<trivia::Quiz> read = trivia::readQuiz(input);
    if (!read)
        return;
    const test::TemporaryFolder folder;
    Result<sql::Database> database = sql::Database::open(folder / "viewer.db", sql::Database::Mode::Create);
    ASSERT_TRUE(database->execute("CREATE TABLE Models (ID)"));
    std::ostringstream output;
    EXPECT_TRUE(trivia::GTriviaImport(*database, output).run(*read)) << output.str();
    // The table was made before the import, and must still be readable after it.
    EXPECT_TRUE(database->execute("SELECT * FROM Models"));
}

void javatext(std::string_view input) {
    // Four bytes of UTF-8 make two UTF-16 units and shorter sequences make one, so the units can't
    // outnumber the bytes.
    EXPECT_LE(extensions::toUtf16(input).size(), input.size());
    std::string text(input);
    // `joinSurrogates` works in place and returns the new length. A pair that Java writes as twice
    // 3 bytes becomes one sequence of 4, so the text can only shrink, and a second run must change
    // nothing.
    text.resize(extensions::joinSurrogates(text.data(), text.size()));
    EXPECT_LE(text.size(), input.size());
    EXPECT_EQ(extensions::joinSurrogates(text.data(), text.size()), text.size()) << "no surrogate is left";
}

void pvr(std::string_view input) {
    const QImage picture = encoders::decodeUncompressedPvr(QByteArray(input.data(), static_cast<int>(input.size())));
    if (picture.isNull())
        return;
    // The format follows the decoded picture, so grey ones go through the single-channel encoder
    // and the rest through the one with four channels. Only the size is compared afterwards.
    const Result<QByteArray> again = encoders::encodePvr(picture, picture.isGrayscale() ? "r8" : "r8g8b8a8");
    ASSERT_TRUE(again);
    EXPECT_EQ(encoders::decodeUncompressedPvr(*again).size(), picture.size());
}

} // namespace tessarine::fuzz
