#pragma once

#include <QListWidget>
#include <QPointer>

namespace tessarine::level {

class PanelHost;
class PropertyOwner;

/// The objects of a scene, to be dragged onto object-id properties. A drag from the project tree cannot serve
/// there, as pressing a row selects it and so changes the property panel.
class DraggableScenObjectsList : public QListWidget {
    Q_OBJECT

public:
    explicit DraggableScenObjectsList(const PanelHost& host, QWidget* parent = nullptr);

    /// Lists the objects of the scene that holds `owner`; none for null or an item outside any scene.
    void setScene(PropertyOwner* owner);

protected:
    [[nodiscard]] QMimeData* mimeData(QList<QListWidgetItem*> items) const override;
    void showEvent(QShowEvent* event) override;

private:
    void refill();

    const PanelHost& m_host;
    QPointer<PropertyOwner> m_owner;
};

} // namespace tessarine::level
