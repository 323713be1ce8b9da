#pragma once

#include "levelcomposer/editors/EditorServices.h"
#include "project/model/special/SpecialData.h"

#include <QPointer>
#include <QWidget>

namespace tessarine::level {

/// A part of an editor that shows the special data of one object, from its construction until it is released.
class EditorPage : public QWidget {
    Q_OBJECT

public:
    struct Binding {
        const EditorServices& services;
        /// It has special data.
        SceneObject& object;
        bool editable;
    };

    explicit EditorPage(const Binding& binding);

    /// Lets go of the data for good. The page may live on for a while, inside a question or a menu of its own.
    virtual void release();

protected:
    /// Null once the page is released.
    [[nodiscard]] SpecialData* specialData() const { return m_data; }
    [[nodiscard]] SceneObject* object() const { return m_data ? m_object.data() : nullptr; }
    /// False once the page is released, so ask again after every question.
    [[nodiscard]] bool isEditable() const { return m_editable && m_data; }
    [[nodiscard]] const EditorServices& services() const { return m_services; }
    [[nodiscard]] Prompts& prompts() const { return m_services.panels.prompts(); }
    /// Asks whether something may go with all that it holds, since nothing brings it back.
    [[nodiscard]] bool confirmsDeletion(const QString& name) const;

    virtual void follow(const SpecialChange& /*change*/) {}

private:
    EditorServices m_services;
    QPointer<SceneObject> m_object;
    QPointer<SpecialData> m_data;
    bool m_editable;
};

} // namespace tessarine::level
