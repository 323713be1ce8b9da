#pragma once

#include "common/link/ProjectLink.h"

namespace tessarine::exporting {

/// Export's commands on the editor link.
class EditorDataTransfer : public QObject {
    Q_OBJECT

public:
    explicit EditorDataTransfer(ProjectLink& link);

    /// Ends the editors' read-only mode. `path` is the build, or empty when there is none. LevelComposer shows the
    /// build's warnings.
    void sendEndExport(const QString& path, const QStringList& warnings = {});

signals:
    /// The hub has registered this program, or there is no hub and so no editor to wait for.
    void startExport();
    void registrationRefused(const QString& reason);
    void updateGraphRes();

private:
    void acceptProjectDataObject(const LinkMessage& message);

    ProjectLink& m_link;
};

} // namespace tessarine::exporting
