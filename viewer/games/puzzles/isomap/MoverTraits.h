#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/puzzles/isomap/IsoGraph.h"

namespace tessarine::viewer::isomap {

/// The parameters that say what kind of mover one is, and how it deals with the roads and the others.
struct MoverTraits {
    static constexpr float kUsualRadius = 100;
    static constexpr int kUsualFadeMs = 2000;

    explicit MoverTraits(const GObject& mover)
        : roads{mover.getParamInt("edge_t_min", -1), mover.getParamInt("edge_t_max", -1),
                mover.getParamBool("softrecalc")},
          kind(mover.getParamInt("mtype")), chasedKind(mover.getParamInt("chasetype", -1)),
          meetRadius(mover.getParamFloat("mradius", kUsualRadius)),
          chaseRadius(mover.getParamFloat("chaseradius", kUsualRadius)),
          stopRadius(mover.getParamFloat("stopradius", -1)), appearTime(mover.getParamInt("appear_time", kUsualFadeMs)),
          failTime(mover.getParamInt("fail_time", kUsualFadeMs)), healItem(mover.getParamInt("pow_item", kNoId)),
          healTime(mover.getParamInt("pow_time", -1)), alwaysTarget(mover.getParamBool("mtarget")),
          shownWhileHeld(mover.getParamBool("resad")), failsWithoutPower(mover.getParamBool("zerofail")) {}

    /// A mover that plans over closed edges walks up to them and waits there.
    IsoGraph::Filter roads;
    int kind;
    int chasedKind;
    float meetRadius;
    float chaseRadius;
    float stopRadius;
    int appearTime;
    int failTime;
    int healItem;
    int healTime;
    /// Others may choose it even during an act of its own.
    bool alwaysTarget;
    bool shownWhileHeld;
    bool failsWithoutPower;
};

} // namespace tessarine::viewer::isomap
