#pragma once

#include "common/environment/FileChooser.h"
#include "export/pipeline/ExportParams.h"
#include "project/settings/EditorSettings.h"

#include <QDialog>

#include <memory>

namespace tessarine::level {

struct ExportForm;

/// What the project offers to choose from.
struct ExportOffer {
    QStringList layoutNames;
    QString currentLayoutName;
    QStringList packProfileNames;
    QStringList preloadProfileNames;
    QStringList additionalPackNames;
    /// No smaller texture can hold its pictures.
    int neededTextureSide = 0;
};

/// What the user has chosen.
struct ExportChoice {
    exporting::ExportParams params;
    QStringList stores;
};

/// The settings of one export. It starts from what the project's options hold for each platform, and stores them there
/// when it is accepted.
class ExportScaleDialog : public QDialog {
    Q_OBJECT

public:
    /// Of `previous` it takes over the export type, which is not stored.
    ExportScaleDialog(EditorSettings& settings, const ExportOffer& offer, const ExportChoice& previous,
                      Prompts& prompts, FileChooser& files, QWidget* parent);
    ~ExportScaleDialog() override;

    /// As the controls stand.
    [[nodiscard]] ExportChoice choice() const;

private:
    void connectForm(FileChooser& files);
    void showPlatform();
    /// While that build is chosen, the list shows the one layout that it has.
    void showDefaultBuild(bool chosen);
    [[nodiscard]] QStringList tickedLayouts() const;
    /// The row of the smallest textures that hold every picture.
    [[nodiscard]] int neededTextureSize() const;
    [[nodiscard]] PlatformExportSettings platformSettings() const;

    void checkAndAccept(bool express);
    [[nodiscard]] bool checkInput();
    void offerToDeleteUnfinishedExports();
    void writeProjectOptions();
    void expressExport();
    [[nodiscard]] bool mayContinue(const QString& text);

    EditorSettings& m_settings;
    Prompts& m_prompts;
    std::unique_ptr<ExportForm> m_form;
    int m_neededTextureSide;
    QString m_currentLayout;
    /// The user's own ticks, while the list shows others.
    QStringList m_tickedLayouts;
    bool m_express = false;
};

} // namespace tessarine::level
