#pragma once

#include "levelcomposer/editors/EditorPage.h"
#include "levelcomposer/properties/dialogs/ObjectEditorDialog.h"
#include "project/model/Messages.h"

class QPushButton;

namespace tessarine::level {

/// The frame of every editor of special data: its title, its place, and a content that is made anew for each binding.
class SpecialEditorDialog : public ObjectEditorDialog {
    Q_OBJECT

public:
    struct Frame {
        const char* objectName;
        Message title;
        QSize size;
        /// The name under which the place is remembered, where that is not `objectName`; empty for not at all.
        const char* settingsName = objectName;
    };

    SpecialEditorDialog(const EditorServices& services, const Frame& frame, QWidget* parent);
    ~SpecialEditorDialog() override;

    void commitPendingEdit() override;

protected:
    [[nodiscard]] virtual QWidget* createContent(const EditorPage::Binding& binding) = 0;

    [[nodiscard]] const EditorServices& services() const { return m_services; }
    /// Null while the dialog is not bound.
    [[nodiscard]] SpecialData* specialData() const { return m_data; }

    /// A button that first takes over what is being typed, and that Return does not press.
    [[nodiscard]] QPushButton* button(const QString& name, const QString& text, std::function<void()> action);
    /// The same with a picture and a tool tip in place of the text.
    [[nodiscard]] QPushButton* iconButton(const QString& name, const QString& iconName, const QString& toolTip,
                                          std::function<void()> action);

private:
    void objectChanged() final;
    [[nodiscard]] QString caption() const final { return message(m_frame.title); }
    [[nodiscard]] QString titleFor(const SceneObject& object) const final;
    [[nodiscard]] QString settingsName() const final { return m_frame.settingsName; }
    void retireContent();

    EditorServices m_services;
    Frame m_frame;
    QPointer<SpecialData> m_data;
    /// Where the content lies, whatever the dialog is given around it.
    QWidget* m_place;
    QWidget* m_content = nullptr;
};

} // namespace tessarine::level
