/*
 * Declares the map widget, which leaves the rules of progress to a ProgressGraph and keeps for
 * itself the images, the pointer object and the clock of its glide. Parameters fill the graph,
 * states refresh it from the player's options, and the timer and drawing only read it.
 */
#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/motion/graph/ProgressGraph.h"

namespace tessarine::viewer {

/// A map of the player's progress: numbered places, the steps between them and a pointer that glides along.
class GGraphProgress : public GObject {
public:
    static constexpr ClassInfo kClass{"GGraphProgress", "graphprogress", TypeCode{75}};
    enum class State { Idle, Value, ValueAnimation };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;

    [[nodiscard]] const ProgressGraph& graph() const { return m_graph; }

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    // An id stays kNoId when the parameter is missing or names an image that cannot be found.
    struct Images {
        int nodeOpen = kNoId;
        int nodeClosed = kNoId;
        int stepOpen = kNoId;
        int stepClosed = kNoId;
        int digits = kNoId;
    };

    void showPlayerProgress();
    void publish(const std::string& key, int value);
    void placePointer();
    bool tapNode(GVec2f point);
    bool tapStep(GVec2f point);
    // The two keys name the parameters that hold the listener and the state it is sent to.
    void reportTap(int node, int step, std::string_view objectKey, std::string_view stateKey);
    void drawDiagnostics(IGRender& render) const;
    void drawSteps(IGRender& render) const;
    void drawNodes(IGRender& render) const;
    void drawNumber(IGRender& render, int number) const;

    ProgressGraph m_graph;
    Images m_images;
    // Becomes a child of the map in start, unless it is one already.
    Handle<GObject> m_pointer;
    float m_digitShift = 0;
    bool m_rotateSteps = false;
    // In the unit of the timer's dt.
    float m_animTime = 0;
    /// Nothing while the pointer stands still.
    std::optional<float> m_animClock;
};

} // namespace tessarine::viewer
