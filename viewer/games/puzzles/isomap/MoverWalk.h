#pragma once

#include "viewer/core/Handle.h"
#include "viewer/games/puzzles/isomap/MoverRoute.h"

namespace tessarine::viewer {
class GIsoMover;
class GObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::isomap {

/// A parameter of a mover that names a node. The walk overwrites it, but the next visit finds what others have made it.
class NodeParam {
public:
    explicit NodeParam(const std::string& key) : m_key(key), m_written(key + "_of_walk"), m_former(key + "_before") {}

    void write(GObject& mover, int node);
    void restore(GObject& mover);

private:
    std::string m_key;
    /// Parameters too, since the mover may be kept when the game is closed: what the walk has written last, and what it
    /// has found.
    std::string m_written;
    std::string m_former;
};

/// Takes a mover along its route: plans it, plans it anew at a node when it must, and makes the steps.
class MoverWalk {
public:
    explicit MoverWalk(GIsoMover& mover) : m_mover(mover) {}

    // What the states "move", "move_to" and "next_spline" do.
    void setOut();
    void headForFinish();
    void reachNode();

    void advance(float dt);
    /// The road that it is on leads to the node that the parameter "finish" names.
    [[nodiscard]] bool isNearFinish() const;
    /// Makes the parameter "finish" the goal from the next node on, whatever becomes of the parameter meanwhile.
    void noteFinish();
    /// Makes a node that the player has chosen the parameter "finish". No chase leads away from it.
    void noteClick(int node);
    /// Lets the next search start at the node that it has reached.
    void stayHere();
    /// Lets it start anew, from and to the nodes that the parameters named before.
    void leaveRoad();
    void onRoadsChanged() { m_roadsChanged = true; }

    [[nodiscard]] const MoverRoute& route() const { return m_route; }
    [[nodiscard]] bool isWaitingForPath() const { return m_waitingForPath; }
    /// In its present direction, in pixels per second.
    [[nodiscard]] float speed() const;
    /// The mover for which this one stands still.
    [[nodiscard]] GIsoMover* blocker() const;
    [[nodiscard]] int edgesEntered() const { return m_edgesEntered; }

private:
    /// Where its parameters put it, or else the node nearest to where it stands.
    [[nodiscard]] int startNode() const;
    bool plan(int start);
    /// To a start that is the finish too, since no road takes it there.
    void leapTo(int node);
    /// What the parameter names now; an earlier order that still waits for a node is void.
    void takeFinish();
    [[nodiscard]] int wantedFinish();
    /// It has got there, and the next order finds the parameter "finish" as it was before.
    void endChase();
    /// The next search starts at this node.
    void waitAt(int node);
    void enterEdge();
    void takeSpeed();
    /// Moves to the place of the route's distance, and gives how far that lies beyond the edge. Nothing when blocked.
    std::optional<float> moveStep(float dt);
    /// Stands still for others, but not for ever: one that walks to and fro would never let it pass.
    void lookOut();

    GIsoMover& m_mover;
    NodeParam m_startParam{"start"};
    NodeParam m_finishParam{"finish"};
    MoverRoute m_route;
    Handle<GIsoMover> m_blocker;
    /// How many edges others have walked while this one stood still for them on its own.
    int m_letPass = 0;
    Handle<GIsoMover> m_lastBlocker;
    int m_lastBlockersEdges = 0;
    int m_edgesEntered = 0;
    int m_finish = IsoGraph::kNoNode;
    int m_pendingFinish = IsoGraph::kNoNode;
    /// Until it is reached.
    int m_clickedFinish = IsoGraph::kNoNode;
    /// The node to which a chase leads it, and the one that it would go to without.
    int m_chased = IsoGraph::kNoNode;
    int m_finishBeforeChase = IsoGraph::kNoNode;
    /// Before the factor of the direction.
    float m_speed = 0;
    /// The power that it comes from.
    float m_speedPower = 0;
    bool m_roadsChanged = false;
    bool m_waitingForPath = false;
};

} // namespace tessarine::viewer::isomap
