/*
 * Reads points in brackets, separated by commas, in one go in the constructor. The readers take
 * what they recognise from the front of m_rest, so on failure its length tells where reading
 * stopped.
 */
#include "viewer/games/memory/GMemoFieldPosParser.h"

#include "viewer/base/Text.h"

namespace tessarine::viewer::memo {

GMemoFieldPosParser::GMemoFieldPosParser(std::string_view text) : m_rest(text) {
    for (GVec2f point; readPoint(point);) {
        // A point counts only when a comma or the end follows. After a comma another point must
        // come, so "(1,2)," keeps its point but reports an error at 6; empty text reports one at
        // 0.
        const bool goesOn = take(',');
        if (!goesOn && !m_rest.empty())
            break;
        m_points.push_back(point);
        if (!goesOn)
            return;
    }
    m_errorOffset = text.size() - m_rest.size();
}

bool GMemoFieldPosParser::readPoint(GVec2f& point) {
    return take('(') && readNumber(point.x) && take(',') && readNumber(point.y) && take(')');
}

bool GMemoFieldPosParser::readNumber(float& number) {
    skipSpace();
    const std::size_t sign = m_rest.starts_with('-') ? 1 : 0;
    const std::size_t end = std::min(m_rest.find_first_not_of("0123456789.", sign), m_rest.size());
    number = toFloat(m_rest.substr(0, end));
    m_rest.remove_prefix(end);
    // A lone minus is no number, as its end is not beyond the sign.
    return end > sign;
}

bool GMemoFieldPosParser::take(char character) {
    skipSpace();
    const bool found = m_rest.starts_with(character);
    m_rest.remove_prefix(found ? 1 : 0);
    return found;
}

void GMemoFieldPosParser::skipSpace() {
    m_rest.remove_prefix(std::min(m_rest.find_first_not_of(" \t\r\n"), m_rest.size()));
}

} // namespace tessarine::viewer::memo
