#pragma once

#include <QDialog>
#include <QMap>
#include <QPointer>

class QListWidget;

namespace tessarine::level {

class SceneObject;
class Screen;

/// Lets the user pick an object of some screens by narrowing down its scene and its parent.
class ChooseObjectDialog : public QDialog {
    Q_OBJECT

public:
    explicit ChooseObjectDialog(QWidget* parent = nullptr);

    void load(const QList<Screen*>& screens, int preselectedId);
    /// -1 and empty until an object is accepted.
    [[nodiscard]] int chosenId() const { return m_chosenId; }
    [[nodiscard]] const QString& chosenName() const { return m_chosenName; }

    /// Does nothing until an object is current.
    void accept() override;

private:
    using Objects = QList<QPointer<SceneObject>>;

    void fillParents();
    void fillObjects();

    QListWidget* m_scenes;
    QListWidget* m_parents;
    QListWidget* m_objects;
    QMap<int, Objects> m_parentsByScene;
    QMap<int, Objects> m_objectsByScene;
    Objects m_allObjects;
    int m_chosenId = -1;
    QString m_chosenName;
};

} // namespace tessarine::level
