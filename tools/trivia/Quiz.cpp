/*
 * Turns the JSON text of a quiz file into a Quiz value. readQuiz parses the text, looks at "type"
 * and hands only an object of type "Quiz" to readContent, which reads the locale list first and
 * the questions after it. What goes wrong travels up as a Failure with its reason, and the first
 * one ends the reading, so a caller gets a whole Quiz or none.
 */
#include "tools/trivia/Quiz.h"

#include <json/reader.h>

namespace tessarine::trivia {

namespace {

// The rank of a question whose "rank" is missing or is no int.
constexpr int kUsualRank = 100;

// A missing member reads as null here, since the object is const. Null, a text, 2.5 or a number
// too large for an int all give the fallback and no failure.
int jsonInt(const Json::Value& object, const char* key, int fallback) {
    const Json::Value& value = object[key];
    return value.isInt() ? value.asInt() : fallback;
}

/// A text ends at a NUL, as it would in a statement.
std::string textOf(const Json::Value& value, const char* fallback = "") {
    return value.isString() ? value.asCString() : fallback;
}

/// Empty for a member that is no array.
Result<std::vector<std::string>> textList(const Json::Value& object, const std::string& key) {
    std::vector<std::string> texts;
    const Json::Value& list = object[key];
    if (!list.isArray())
        return texts;
    for (const Json::Value& value : list) {
        if (!value.isString())
            return Failure{'"' + key + "\" holds something that is no text"};
        texts.push_back(textOf(value));
    }
    return texts;
}

Result<Question> readQuestion(const Json::Value& item) {
    const auto answers = textList(item, "answers");
    auto categories = textList(item, "category");
    // Both lists are read before either is checked; when both are faulty, the answers are the ones
    // reported.
    if (!answers || !categories)
        return answers ? categories.failure() : answers.failure();
    Question question{.externalId = textOf(item["objectId"]),
                      .locale = textOf(item["locale"], "en"),
                      .group = textOf(item["group"]),
                      .text = textOf(item["question"]),
                      .difficulty = jsonInt(item, "difficulty", 0),
                      .rank = jsonInt(item, "rank", kUsualRank),
                      .categories = *std::move(categories)};
    // The answers "a" and "b" become "a;b".
    for (const std::string& answer : *answers)
        question.answers += (question.answers.empty() ? "" : ";") + answer;
    return question;
}

Status readQuestions(const Json::Value& data, std::vector<Question>& questions) {
    int number = 0;
    for (const Json::Value& item : data) {
        // Counts the skipped entries too, so the number in a failure is the place in the file:
        // with the second entry skipped, a faulty third is still "entry 3".
        ++number;
        if (item.isObject() && item["objectId"].empty())
            continue;
        // The test for an object comes first because jsoncpp does not allow a look-up by key in a
        // text or a number.
        Result<Question> question = item.isObject() ? readQuestion(item) : Failure{"it is no object"};
        if (!question)
            return Failure{"entry " + std::to_string(number) + " of \"data\": " + question.reason()};
        questions.push_back(*std::move(question));
    }
    return {};
}

Status parse(std::string_view json, Json::Value& root) {
    json = json.substr(0, json.find('\0'));
    // jsoncpp reports bad syntax by returning false but throws when its nesting limit is passed,
    // so both ways have to be handled.
    try {
        Json::Reader reader;
        if (!reader.parse(json.data(), json.data() + json.size(), root, false))
            return Failure{"it is no JSON:\n" + reader.getFormattedErrorMessages()};
    } catch (const Json::Exception&) {
        return Failure{"it is nested too deeply"};
    }
    return root.isObject() ? Status() : Failure{"it is no JSON object"};
}

Result<Quiz> readContent(const Json::Value& root) {
    Quiz quiz{.type = Quiz::Type::Quiz, .hasLocaleList = !root["localeList"].empty()};
    if (!quiz.hasLocaleList)
        return quiz;
    auto locales = textList(root, "localeList");
    if (!locales)
        return locales.failure();
    // textList gives an empty list for a non-array as well. Only this test keeps "no array", which
    // leaves locales unset, apart from a list.
    if (root["localeList"].isArray())
        quiz.locales = *std::move(locales);
    if (root["data"].isArray()) {
        // emplace creates the list before anything is read, so an empty "data" array gives an
        // empty list and not an unset one.
        if (const Status read = readQuestions(root["data"], quiz.questions.emplace()); !read)
            return read.failure();
    }
    return quiz;
}

} // namespace

Result<Quiz> readQuiz(std::string_view json) {
    Json::Value root;
    if (const Status parsed = parse(json, root); !parsed)
        return parsed.failure();
    // The const look-up leaves root as it was parsed; the other overload would insert a null
    // "type" when there is none.
    const Json::Value& type = std::as_const(root)["type"];
    if (type.empty())
        return Quiz{};
    if (!type.isString())
        return Failure{"\"type\" is no text"};
    // The content of another type is not looked at, so nothing in it can make the reading fail.
    return type.asString() == "Quiz" ? readContent(root) : Quiz{.type = Quiz::Type::Other};
}

} // namespace tessarine::trivia
