#pragma once

#include "tests/support/online/OnlineRig.h"
#include "viewer/social/common/JsonView.h"
#include "viewer/social/common/JsonWriter.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/table/GTable.h"

#include <gmock/gmock.h>

namespace tessarine::test {

/// A table at the window's top, 70 wide and with rows of 50, whose selection shows the image 1.
inline std::string table(int id, int x, const std::string& more = {}, const std::string& content = {}) {
    return viewer::formatText(
        R"(<obj type="table" id="%d" x="%d" w="70" h="600" rows="40" rShw="12" cursor="1" %s>%s</obj>)", id, x,
        more.c_str(), content.c_str());
}

inline std::string text(int id) {
    return viewer::formatText(R"(<obj type="text" id="%d" w="300" h="40" passClk="1"/>)", id);
}

inline std::string plain(const char* type, int id) {
    return viewer::formatText(R"(<obj type="%s" id="%d" passClk="1"/>)", type, id);
}

/// A counter that draws its digits as texts, the last one first.
inline std::string digits(int id) {
    return viewer::formatText(R"(<obj type="counter" id="%d" fn="0" passClk="1"/>)", id);
}

/// A button in the middle of a row.
inline std::string rowButton(int id, const std::string& actions) {
    return viewer::formatText(R"(<obj type="button" id="%d" res="1">%s</obj>)", id, actions.c_str());
}

inline void tapRow(OnlineRig& rig, int tableId, int row) {
    rig.step();
    auto& tapped = rig.object<viewer::GTable>(tableId);
    const viewer::GVec2f point = tapped.localToScreen(tapped.layout().cellContentPoint(*tapped.cellOfIndex(row), 0));
    rig.click(point.x, point.y);
}

inline std::size_t rowCount(OnlineRig& rig, int tableId) {
    return rig.object<viewer::GTable>(tableId).grid().cells().size();
}

inline int counterValue(OnlineRig& rig, int id) {
    return rig.object<viewer::GCounter>(id).value;
}

inline viewer::social::JsonView lastBody(const OnlineRig& rig, std::string_view function) {
    const std::vector<std::string> bodies = rig.network.bodies(function);
    return viewer::social::JsonView::parse(bodies.empty() ? "" : bodies.back());
}

/// For JSON in tests, where quotes would need escaping.
inline std::string jsonText(std::string_view text) {
    return viewer::social::JsonWriter::quoted(text);
}

} // namespace tessarine::test
