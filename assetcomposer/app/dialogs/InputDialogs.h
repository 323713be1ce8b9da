#pragma once

// The small modal dialogs that ask for the names and paths of something new.

#include "assetcomposer/app/dialogs/StartFolder.h"
#include "assetcomposer/base/resources/ImageParameters.h"
#include "common/environment/FileChooser.h"
#include "common/environment/Prompts.h"

#include <QDialog>

#include <functional>

class QBoxLayout;
class QCheckBox;
class QLineEdit;
class QSpinBox;

namespace tessarine::assets {

/// A column of titled fields that stays open, with a warning for each problem, until all of them are right.
class FieldsDialog : public QDialog {
    Q_OBJECT

public:
    void accept() override;

protected:
    /// Given where to start, gives the chosen path.
    using Browse = std::function<QString(const QString& start)>;

    FieldsDialog(const QString& title, Prompts& prompts, QWidget* parent);

    QLineEdit* addField(const QString& name, const QString& title, const Browse& browse = {});
    [[nodiscard]] virtual QStringList problems() const = 0;
    [[nodiscard]] static QString trimmed(const QLineEdit* field);

private:
    Prompts& m_prompts;
    QBoxLayout* m_fields;
    QString m_lastPath = defaultStartFolder();
};

/// Asks for an empty folder, the name of the first base and, maybe, a folder of images to begin with.
class TCreateNewProjectDialog : public FieldsDialog {
    Q_OBJECT

public:
    TCreateNewProjectDialog(Prompts& prompts, FileChooser& files, QWidget* parent);

    [[nodiscard]] QString projectFolder() const { return trimmed(m_projectFolder); }
    [[nodiscard]] QString resourcesDBName() const { return trimmed(m_baseName); }
    [[nodiscard]] QString resourcesFolder() const { return trimmed(m_imagesFolder); }

private:
    [[nodiscard]] QStringList problems() const override;

    QLineEdit* m_projectFolder;
    QLineEdit* m_baseName;
    QLineEdit* m_imagesFolder;
};

/// Asks for a configuration file.
class TCreateNewConfigDialog : public FieldsDialog {
    Q_OBJECT

public:
    TCreateNewConfigDialog(const QString& fileFilter, Prompts& prompts, FileChooser& files, QWidget* parent);

    [[nodiscard]] QString configFilePath() const { return trimmed(m_config); }

protected:
    [[nodiscard]] QStringList problems() const override;

private:
    QLineEdit* m_config;
};

/// Asks for a particle effect's configuration file and, maybe, its texture.
class TCreateNewMPDialog : public TCreateNewConfigDialog {
    Q_OBJECT

public:
    TCreateNewMPDialog(Prompts& prompts, FileChooser& files, QWidget* parent);

    [[nodiscard]] QString textureFilePath() const { return trimmed(m_texture); }

private:
    [[nodiscard]] QStringList problems() const override;

    QLineEdit* m_texture;
};

/// Asks for the pivot, the border and the cropping of the images that are being added.
class CustomImgParamsDialog : public QDialog {
    Q_OBJECT

public:
    explicit CustomImgParamsDialog(QWidget* parent);

    [[nodiscard]] ImageParameters parameters() const;

private:
    QCheckBox* m_defaultPivot;
    QSpinBox* m_pivotX;
    QSpinBox* m_pivotY;
    QSpinBox* m_border;
    QCheckBox* m_crop;
};

} // namespace tessarine::assets
