/*
 * Evaluates paths through knots and stores them as bytes. Each query builds a Stretch, the cubic
 * between one knot and the next, from the knots around it and then drops it, so the knots and the
 * two lead points are the only state. GBreakedSpline marks its first and last knot as End whenever
 * a point is added; length and pointAtDistance stop there, while pointAt and tangentAt go on
 * around the ring.
 */
#include "viewer/core/motion/GSpline.h"

#include "viewer/base/Text.h"

#include "common/formats/LittleEndian.h"

#include <algorithm>
#include <bit>

namespace tessarine::viewer {
namespace {

using Knot = GSpline::Knot;
constexpr std::size_t kWordBytes = 4;
constexpr std::size_t kKnotBytes = 4 * kWordBytes;

template <typename Word>
void appendWord(std::string& bytes, Word word) {
    bytes.resize(bytes.size() + kWordBytes);
    writeLittleEndian32(bytes, bytes.size() - kWordBytes, std::bit_cast<std::uint32_t>(word));
}

// The bytes must still hold a whole word, which load makes sure of before it calls.
template <typename Word>
Word takeWord(std::string_view& bytes) {
    const std::uint32_t word = readLittleEndian32(bytes, 0);
    bytes.remove_prefix(kWordBytes);
    return std::bit_cast<Word>(word);
}

/// The way from one knot to the next as a cubic in u from 0 to 1.
class Stretch {
public:
    Stretch(const std::vector<Knot>& ring, std::size_t index, std::optional<GVec2f> leadIn = {},
            std::optional<GVec2f> leadOut = {}) {
        // The index wraps, so size - 1 steps ahead is the knot before, and the stretch after the
        // last knot leads back to the first.
        const auto at = [&](std::size_t offset) -> const Knot& { return ring[(index + offset) % ring.size()]; };
        const GVec2f p1 = at(0).pos;
        const GVec2f p2 = at(1).pos;
        chord = (p2 - p1).length();
        endsPiece = at(1).kind == Knot::Kind::End;
        end = p2;
        if (at(0).smooth != 1) {
            m_terms = {p1, p2 - p1, {}, {}};
            return;
        }
        // At an open end the missing neighbour is the lead point, or else the end knot itself.
        const GVec2f p0 = at(0).kind == Knot::Kind::End ? leadIn.value_or(p1) : at(ring.size() - 1).pos;
        const GVec2f p3 = endsPiece ? leadOut.value_or(p2) : at(2).pos;
        m_terms = {p1, (p2 - p0) * 0.5F, (p0 * 2 - p1 * 5 + p2 * 4 - p3) * 0.5F, (p1 * 3 - p2 * 3 + p3 - p0) * 0.5F};
    }

    [[nodiscard]] GVec2f point(float u) const {
        return m_terms[0] + (m_terms[1] + (m_terms[2] + m_terms[3] * u) * u) * u;
    }
    /// The point at that share of the curve's length.
    [[nodiscard]] GVec2f pointOnWay(float share) const {
        constexpr int kPieces = 32;
        // way[i] is the length up to u = i / 32, measured along straight pieces. On a straight,
        // even stretch 64 long, half the way is 32: the search stops at way[16], within is 1, and
        // u becomes (15 + 1) / 32 = 0.5.
        std::array<float, kPieces + 1> way{};
        for (int i = 1; i <= kPieces; ++i)
            way[i] = way[i - 1] + (point(float(i) / kPieces) - point(float(i - 1) / kPieces)).length();
        // The search leaves out way[0] and stops at the last entry at the latest, so end[-1] and
        // end[0] both exist.
        const auto end = std::ranges::lower_bound(way.begin() + 1, way.end() - 1, way.back() * share);
        const float within = (way.back() * share - end[-1]) / (end[0] - end[-1]);
        return point((static_cast<float>(end - way.begin() - 1) + within) / kPieces);
    }
    [[nodiscard]] GVec2f tangent(float u) const { return m_terms[1] + (m_terms[2] * 2 + m_terms[3] * (3 * u)) * u; }

    float chord;
    bool endsPiece;
    GVec2f end;

private:
    std::array<GVec2f, 4> m_terms;
};

// 2.25 gives the stretch after knot 2 at u = 0.25. A negative or non-finite t counts as 0. The
// ring must not be empty, as Stretch takes the index modulo its size.
std::pair<Stretch, float> stretchAt(const std::vector<Knot>& ring, float t) {
    t = std::isfinite(t) ? std::max(t, 0.0F) : 0;
    const float whole = std::floor(t);
    return {Stretch(ring, static_cast<std::size_t>(truncateToInt(whole))), t - whole};
}

} // namespace

std::string GSpline::save() const {
    std::string bytes;
    appendWord(bytes, count());
    for (const Knot& knot : m_knots) {
        appendWord(bytes, knot.kind);
        appendWord(bytes, knot.smooth);
        appendWord(bytes, knot.pos.x);
        appendWord(bytes, knot.pos.y);
    }
    return bytes;
}

bool GSpline::load(std::string_view bytes) {
    if (bytes.size() < kWordBytes)
        return false;
    const auto saved = takeWord<std::uint32_t>(bytes);
    // Divided rather than multiplied, so that a huge count cannot overflow and pass. Nothing has
    // been added up to here.
    if (saved > bytes.size() / kKnotBytes)
        return false;
    for (std::uint32_t i = 0; i < saved; ++i) {
        Knot& knot = m_knots.emplace_back();
        knot.kind = takeWord<Knot::Kind>(bytes);
        knot.smooth = takeWord<int>(bytes);
        knot.pos = {takeWord<float>(bytes), takeWord<float>(bytes)};
    }
    return true;
}

void GBreakedSpline::add(Knot knot) {
    // A single knot is both last and first; it becomes Inner here and End again below. The kind
    // that the caller passes is overwritten.
    if (!m_knots.empty())
        m_knots.back().kind = Knot::Kind::Inner;
    m_knots.push_back(knot);
    m_knots.front().kind = m_knots.back().kind = Knot::Kind::End;
}

void GBreakedSpline::clear() {
    GSpline::clear();
    leadIn = leadOut = std::nullopt;
}

void GBreakedSpline::setPoints(std::span<const float> coordinates) {
    clear();
    // A last coordinate without a partner is dropped: five numbers give two points.
    for (std::size_t i = 1; i < coordinates.size(); i += 2)
        add({{coordinates[i - 1], coordinates[i]}});
}

void GBreakedSpline::fromString(std::string_view text) {
    setPoints(parseFloatList(text));
}

GVec2f GBreakedSpline::pointAt(float t) const {
    if (m_knots.empty())
        return {};
    const auto [stretch, u] = stretchAt(m_knots, t);
    return stretch.point(u);
}

GVec2f GBreakedSpline::tangentAt(float t) const {
    if (m_knots.empty())
        return {};
    const auto [stretch, u] = stretchAt(m_knots, t);
    return stretch.tangent(u);
}

float GBreakedSpline::length() const {
    float sum = 0;
    for (std::size_t i = 0; i < m_knots.size(); ++i) {
        const Stretch stretch(m_knots, i);
        sum += stretch.chord;
        if (stretch.endsPiece)
            break;
    }
    return sum;
}

GBreakedSpline::Place GBreakedSpline::pointAtDistance(float distance, Pace pace) const {
    if (m_knots.empty() || !(distance > 0))
        return {m_knots.empty() ? GVec2f() : m_knots.front().pos};
    // With knots at (0, 0), (3, 0) and (3, 4), a distance of 5 uses up the first chord and leaves
    // 2 of 4, a share of 0.5; a distance of 9 gives the last knot with 2 remaining. Loaded knots
    // may have no End, so the loop also stops after one round.
    for (std::size_t i = 0;; ++i) {
        const Stretch stretch(m_knots, i, leadIn, leadOut);
        if (distance <= stretch.chord) {
            // The distance is above 0 here, so the chord it fits in is too.
            const float share = distance / stretch.chord;
            return {pace == Pace::Even ? stretch.pointOnWay(share) : stretch.point(share)};
        }
        distance -= stretch.chord;
        if (stretch.endsPiece || i + 1 == m_knots.size())
            return {stretch.end, distance};
    }
}

void GBreakedSpline::fitBetween(GVec2f from, GVec2f to) {
    if (m_knots.empty())
        return;
    const GVec2f head = m_knots.front().pos;
    const GVec2f span = m_knots.back().pos - head;
    const GVec2f wanted = to - from;
    // A path that ends where it starts has no direction; it is only moved.
    const bool closed = span == GVec2f();
    const float scale = closed ? 1 : wanted.length() / span.length();
    const float turn = closed ? 0 : std::atan2(wanted.y, wanted.x) - std::atan2(span.y, span.x);
    // A path from (0, 0) to (10, 0) fitted between (5, 5) and (5, 25) doubles in size and turns by
    // 90 degrees. The knots are taken out first because add appends to the same vector.
    for (const Knot& knot : std::exchange(m_knots, {}))
        add({from + ((knot.pos - head) * scale).rotated(turn)});
}

} // namespace tessarine::viewer
