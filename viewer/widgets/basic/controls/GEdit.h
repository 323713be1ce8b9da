#pragma once

#include "viewer/core/services/ObjectInterfaces.h"

namespace tessarine::viewer {

/// A line of text that the player types. The field that was shown or pressed last has the keyboard.
class GEdit : public GObject, public ITextField {
public:
    static constexpr ClassInfo kClass{"GEdit", "edit", TypeCode{28}};
    /// In `Default` the text is only a suggestion, which goes when the player starts on the field.
    enum class State { Idle, Default, Edit, Error, Show, Hide };
    static constexpr char kBackspace = '\b';
    static constexpr char kEnter = '\r';

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool hitTest(GVec2f point) override { return recordHit(GRectf{0, 0, w, h}.contains(point), HitKind::Rectangle); }
    void sayToAll(Broadcast message) override;

    std::string getText() const override { return encodeUtf8(m_text); }
    std::string getDefaultText() const override { return encodeUtf8(kept(decodeUtf8(m_defaultText))); }
    void setText(const std::string& text, Origin origin) override;
    /// Takes keystrokes as UTF-8, with `kBackspace` and `kEnter` among them.
    void type(std::string_view keystrokes);
    void releaseKeyboard();

protected:
    void readParams() override;
    void reset() override { setText(m_defaultText, Origin::Generated); }
    /// What the player has typed stays until a script gives another text.
    bool needsReset() const override { return isAnyGiven({"txt", "txtID"}); }
    void enterState(int code) override;

private:
    enum class Align { Usual, Left, Centre, Right };

    [[nodiscard]] bool hasKeyboard() const;
    void refreshControl();
    void createControl();
    void beginEditing();
    /// Without leading blanks and punctuation, and what is beyond the limit.
    [[nodiscard]] std::u32string kept(std::u32string text) const;
    void store(const std::u32string& text);
    void onEnter();
    void selectFont() const;
    /// From the text's left end to a caret before that character.
    [[nodiscard]] float caretOffset(std::size_t caret) const;
    /// Where the text starts. One that is too long for the box is moved so that the caret shows.
    [[nodiscard]] float textLeft() const;

    std::u32string m_text;
    std::string m_defaultText = "Player";
    std::size_t m_caret = 0;
    float m_blinkTime = 0;
    int m_font = 0;
    int m_fontSize = 0;
    int m_maxChars = 0;
    Align m_align = Align::Usual;
    IGColor m_textColor;
    IGColor m_backgroundColor;
    bool m_hasControl = false;
};

} // namespace tessarine::viewer
