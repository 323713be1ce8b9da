/*
 * Turns a WindowState into what the main window shows: which commands are available, how the
 * window is titled and who else is working. The functions keep nothing between calls, so callers
 * have to ask again after the state changes. Inside isMet some needs build on others, so a change
 * to Writable or Options also reaches Importable or Savable.
 */
#include "levelcomposer/mainwindow/workbench/WindowState.h"

#include "common/environment/BuildStamp.h"
#include "project/model/Messages.h"

#include <QFileInfo>
#include <QObject>

namespace tessarine::level {

bool isMet(Needs needs, const WindowState& state) {
    // Building a spline or a graph blocks every need but Nothing.
    const bool ready = state.ready && !state.building;
    switch (needs) {
    case Needs::Nothing:
        return true;
    case Needs::Project:
        return ready;
    case Needs::Layout:
        return ready && state.hasLayout;
    case Needs::SingleItem:
        return ready && state.itemSelected;
    case Needs::SceneOrObject:
        return ready && state.sceneSelected;
    case Needs::Writable:
        return ready && !state.readMode && !state.updating;
    case Needs::Importable:
        return isMet(Needs::Writable, state) && !state.multiUser;
    case Needs::NoViewer:
        return ready && !state.viewerMode;
    case Needs::Options:
        return ready && state.hasLayout && !state.viewerMode;
    case Needs::Savable:
        return isMet(Needs::Options, state) && !state.multiUser;
    case Needs::SingleUser:
        return ready && !state.multiUser;
    case Needs::MultiUser:
        return ready && state.multiUser;
    case Needs::Exportable:
        // While another export reads the project, the hub would not start this one, whose dialog would offer to delete
        // what the other has made so far.
        return ready &&
               (state.multiUser ? !state.hasOtherUsers : !state.viewerMode && !state.readMode && !state.hasLostScenes);
    }
    // Only a value outside the enum gets here; without a default label the compiler can warn of a
    // forgotten one.
    return false;
}

QString windowTitleFor(const WindowState& state) {
    QString title = message(Message::WindowTitle).arg(buildStamp());
    if (!state.projectFile.isEmpty()) {
        const char* mode = state.readMode ? "read-only" : state.multiUser ? "multi-user" : "single-user";
        // One call fills all four places, so a %1 in a project name is not taken for a place to
        // fill.
        title = QString("%1 %2 -(%3) %4").arg(state.projectName, title, mode, state.projectFile);
        if (state.updating)
            title = QString("%1   UPDATING ...").arg(title);
    }
    return "[*]" + title;
}

QString usersInfoText(const QStringList& infoFiles) {
    QStringList users;
    for (const QString& file : infoFiles) {
        // 7_anna_b.txt gives anna_b: the extension goes, then everything up to the first
        // underscore.
        const QString name = QFileInfo(file).baseName();
        users << (name.contains('_') ? name.section('_', 1) : QObject::tr("unknown user"));
    }
    return users.isEmpty() ? QObject::tr("There are no other users") : users.join('\n');
}

} // namespace tessarine::level
