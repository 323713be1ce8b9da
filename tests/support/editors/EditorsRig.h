#pragma once

#include "tests/support/qt/QtTesting.h"

#include "levelcomposer/editors/RowDragView.h"
#include "levelcomposer/properties/ExtendedPropertyBrowser.h"
#include "tests/support/window/WindowRig.h"

#include <QMenu>

namespace tessarine::test {

/// A designer at the editors of special objects, in LevelComposer's real window. Widgets are named by their object
/// names, and are looked for among what `dialog` shows at the moment.
class EditorsRig : public WindowRig {
public:
    /// Makes and opens a project with an image, a text, the object "ball", and two objects of each of these types:
    /// one named as its type, and one with a "2" behind that.
    void createSample(const QStringList& types);
    void openProject(const QString& path);
    /// Saves, and opens the project again.
    void reopen();

    [[nodiscard]] level::SceneObject& object(const QString& name) const;
    [[nodiscard]] level::SpecialData& dataOf(const QString& name) const { return *object(name).specialData(); }
    /// The special data as the project file has it.
    [[nodiscard]] QString xmlOf(const QString& name) const;
    void setXml(const QString& name, const QByteArray& xml) const;

    /// Double-clicks the object in the project tree.
    void openEditor(const QString& name);

    template <typename Widget>
    [[nodiscard]] Widget& widget(const QString& name = {}) const {
        for (QWidget* each : dialog->findChildren<QWidget*>(name.isEmpty() ? QString() : name)) {
            if (auto* found = dynamic_cast<Widget*>(each); found && each->isVisible())
                return *found;
        }
        qFatal("No widget \"%s\" is shown.", qUtf8Printable(name));
    }
    [[nodiscard]] level::ExtendedPropertyBrowser& browser(const QString& name) const {
        return widget<level::ExtendedPropertyBrowser>(name);
    }
    [[nodiscard]] level::ExtendedPropertyBrowser& browser(int level) const {
        return browser(QString("level%1PropertyTreeView").arg(level));
    }
    [[nodiscard]] QAbstractItemView& list(int level) const {
        return widget<QAbstractItemView>(QString("level%1PropertyListWidget").arg(level));
    }

    /// False for a button that is disabled.
    bool press(const QString& button) const;
    void showTab(const QString& title) const;
    /// Chooses the kind of a level by its id, if one is given, and presses the level's button.
    void add(int level, const QString& kind = {}) const;
    void showKind(int level, const QString& kind) const;

    /// Types a value into the first row of that id; for a list of choices, picks the one that stores it.
    static void setValue(level::ExtendedPropertyBrowser& browser, const QString& id, const QString& value);
    static bool dropOnRow(level::ExtendedPropertyBrowser& browser, const QString& id, const QMimeData& dragged);
    [[nodiscard]] std::unique_ptr<QMimeData> textDrag(int id) const;
    [[nodiscard]] std::unique_ptr<QMimeData> imageDrag(int id) const;

    QPointer<QDialog> dialog;
    int imageId = 0;
    int textId = 0;
};

/// The first row with that text, at any depth.
[[nodiscard]] QModelIndex rowNamed(const QAbstractItemView& view, const QString& text);
/// Every row in one line, with the children of a row in brackets behind it.
[[nodiscard]] QString outline(const QAbstractItemView& view, const QModelIndex& parent = {});
void selectRow(QAbstractItemView& view, const QString& text);
/// Opens the editor of a cell as F2 does and replaces its text. False when none opens.
bool typeInCell(QAbstractItemView& view, const QModelIndex& index, const QString& text, bool pressReturn = true);

/// Drags the current row onto the upper or the lower half of another. False when the view does not take it.
bool dragCurrentRow(QAbstractItemView& view, const QString& target, bool lowerHalf = false);

/// Chooses an entry of a context menu. False when it has none such that is enabled.
template <typename Owner>
bool chooseFromMenu(Owner& owner, const QString& text) {
    QMenu menu;
    owner.fillContextMenu(menu);
    for (QAction* action : menu.actions()) {
        if (action->text() == text && action->isEnabled()) {
            action->trigger();
            return true;
        }
    }
    return false;
}

} // namespace tessarine::test
