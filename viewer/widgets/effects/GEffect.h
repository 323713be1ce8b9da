#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/services/IDataListener.h"
#include "viewer/widgets/effects/Effect.h"

namespace tessarine::viewer {

/// Draws its children through effects: smoke, blur, tint and light. A state reaches the one effect that it has, or that
/// the parameters "eftype" and "eftag" name.
class GEffect : public GObject, public IDataListener {
public:
    static constexpr ClassInfo kClass{"GEffect", "effect", TypeCode{62}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override { return route(&GObject::mouseDn, Effect::Touch::Press, event); }
    bool mouseMv(const PointerEvent& event) override { return route(&GObject::mouseMv, Effect::Touch::Move, event); }
    bool mouseUp(const PointerEvent& event) override { return route(&GObject::mouseUp, Effect::Touch::Release, event); }
    void onPressLost() override;
    void sayData(GObject* from, Message message, std::span<const float> data) override;
    void sayToAll(Broadcast message) override;

    /// Null when there is none.
    [[nodiscard]] Effect* findEffect(Effect::Kind kind, int tag) const;

protected:
    void reset() override;
    /// Scripts also set which effect they mean.
    bool needsReset() const override { return isAnyGiven({"smoke", "blur", "RGB", "awl"}); }
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;

private:
    template <typename Kind>
    void addEffects(std::string_view group);
    template <typename Visit>
    void forEachEffect(Visit visit);
    /// The one that the states reach; null when there is none.
    [[nodiscard]] Effect* addressed() const;
    bool route(InputHandler handler, Effect::Touch phase, const PointerEvent& event);

    /// Shared, since an effect may cause the `init` that replaces it.
    std::vector<std::shared_ptr<Effect>> m_effects;
    /// A blur may name an object that draws this one.
    bool m_drawing = false;
};

} // namespace tessarine::viewer
