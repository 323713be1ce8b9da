#include "viewer/core/options/ValueNote.h"

#include "viewer/base/Text.h"

namespace tessarine::viewer {
namespace {

constexpr std::string_view kLeast = "min=";
constexpr std::string_view kMost = "max=";

} // namespace

ValueNote ValueNote::read(std::string_view saved) {
    ValueNote note;
    for (const std::string_view part : strTok(saved, " ")) {
        if (part.starts_with(kLeast))
            note.least = toFloat(part.substr(kLeast.size()));
        else if (part.starts_with(kMost))
            note.most = toFloat(part.substr(kMost.size()));
        else
            note.text = part;
    }
    return note;
}

std::string ValueNote::toText() const {
    std::string saved = text;
    if (least)
        saved.append(" ").append(kLeast).append(formatNumber(*least));
    if (most)
        saved.append(" ").append(kMost).append(formatNumber(*most));
    return saved;
}

void ValueNote::forgetBeyondLimits(GData& tree, std::string_view path) {
    const float now = tree.getValueFloat(path);
    GData* owner = &tree;
    for (auto dot = path.find('.'); owner && dot != path.npos; dot = path.find('.')) {
        owner = owner->findChild(path.substr(0, dot));
        path.remove_prefix(dot + 1);
    }
    const std::string prefix = std::string(path) + '_';
    const auto all = owner ? owner->attrs() : std::vector<GData::Attribute>();
    for (const auto& [name, saved] : all) {
        if (!name.starts_with(prefix))
            continue;
        const ValueNote note = read(saved);
        if (now < note.least.value_or(now) || now > note.most.value_or(now))
            owner->removeAttr(name);
    }
}

} // namespace tessarine::viewer
