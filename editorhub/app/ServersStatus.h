#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/environment/Programs.h"

#include <QWidget>

#include <map>

class QCheckBox;
class QLineEdit;

namespace tessarine::hub {

/// One project's row of the State tab: which programs work on it. Ticking an editor's box starts that editor.
class ServersStatus : public QWidget {
    Q_OBJECT

public:
    explicit ServersStatus(const QString& projectPath, QWidget* parent = nullptr);

    /// The titles of the columns, in the rows' widths.
    [[nodiscard]] static QWidget* createHeader();

    void setProjectName(const QString& name);
    void setState(Program program, bool running, const QString& buildSuffix);

signals:
    /// The box stays ticked until `setState` says otherwise.
    void startEditor(tessarine::Program program, const tessarine::ProcessCall& call);

private:
    void onClicked(Program program, bool checked);

    QString m_path;
    QLineEdit* m_name;
    std::map<Program, QCheckBox*> m_boxes;
};

} // namespace tessarine::hub
