#pragma once

#include "viewer/core/GObject.h"
#include "viewer/media/images/RuntimeImage.h"

namespace tessarine::viewer {

/// A scratch card: the player rubs a copy of its image away, and "donest" fires when little of it is left.
class GEraser : public GObject {
public:
    static constexpr ClassInfo kClass{"GEraser", "eraser", TypeCode{91}};
    /// `Start` restores the whole image and leads on to `Run`.
    enum class State { Idle, Start, Run, Done };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    void onPressLost() override { checkDone(); }
    void sayToAll(Broadcast message) override;

    /// What is left of the image; null before the start.
    [[nodiscard]] const Bitmap* pixels() const { return m_copy ? &m_copy->pixels() : nullptr; }

protected:
    void readParams() override;
    void reset() override { goOn(); }
    void goOn() override;
    void onShownAgain() override;
    void enterState(int code) override;

private:
    void makeWorkingCopy();
    [[nodiscard]] bool isTouchedBy(const PointerEvent& event);
    // These points are measured from the image's centre.
    [[nodiscard]] GVec2f toPixels(GVec2f point) const;
    [[nodiscard]] bool isCoveredAt(GVec2f point) const;
    [[nodiscard]] bool goesOnBeyondView();
    void erase(GVec2f point);
    void checkDone();

    float m_innerRadius = 0;
    float m_softBorder = 0;
    float m_doneThreshold = 0;
    std::optional<RuntimeImage> m_copy;
    /// The sum of the copy's alpha bytes.
    std::int64_t m_opacity = 0;
};

} // namespace tessarine::viewer
