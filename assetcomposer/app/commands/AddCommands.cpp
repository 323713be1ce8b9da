#include "assetcomposer/app/commands/AddCommands.h"

#include "assetcomposer/app/dialogs/InputDialogs.h"
#include "assetcomposer/base/TResourcesDir.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/Questions.h"
#include "common/environment/Translation.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/TAskNameDialog.h"
#include "common/ui/WaitCursor.h"

#include <QGuiApplication>

#include <functional>

namespace tessarine::assets {

AddCommands::AddCommands(const Workbench& bench) : CommandGroup(bench) {
    bindToFolder(Act::AddImages, [this](TResourcesDir& folder) {
        AddImages(folder, QGuiApplication::keyboardModifiers() == Qt::ShiftModifier);
    });
    bindToFolder(Act::AddImagesWithParams, [this](TResourcesDir& folder) { AddImages(folder, true); });
    bindToFolder(Act::AddImagesFromFolder, [this](TResourcesDir& folder) { AddImagesFromFolder(folder); });
    bindToFolder(Act::AddAnimation, [this](TResourcesDir& folder) {
        if (const QStringList files = m_files.openFiles("Select frames", m_session.lastDir(), kImageFilter);
            !files.isEmpty())
            m_adder.addAnimation(folder, files);
    });
    bindFileKind(Act::AddSounds, "Add sound files", "Sound files (*.mp3 *.ogg)", &ResourceAdder::addSounds);
    bindFileKind(Act::AddVideos, "Add video files", "Video files (*.mp4 *.ogv *.wmv)", &ResourceAdder::addVideos);
    bindFileKind(Act::AddFonts, "Add font files", "Font files (*.ttf)", &ResourceAdder::addFonts);
    bindFileKind(Act::Add3DModel, "Add group files", "Model files (*.group *.obj)", &ResourceAdder::add3DModels);
    bindToFolder(Act::AddMagicParticles, [this](TResourcesDir& folder) { AddMagicParticles(folder); });
    bindToFolder(Act::AddConfig, [this](TResourcesDir& folder) {
        if (const QString file = askConfigFile("config file (*.*)"); !file.isEmpty())
            m_adder.addConfig(folder, file);
    });
    bindToFolder(Act::ImportTilesConfig, [this](TResourcesDir& folder) {
        if (const QString file = askConfigFile("config file (*.json)"); !file.isEmpty())
            m_adder.importTilesConfig(folder, file);
    });
    bindToFolder(Act::CreateFolder, [this](TResourcesDir& folder) {
        if (const QString name = askName(); !name.isEmpty())
            folder.addFolder(name);
    });
    bindToFolder(Act::CreateContainer, [this](TResourcesDir& folder) {
        if (const QString name = askName(); !name.isEmpty())
            folder.addContainer(name);
    });
    bindToProject(Act::AddRootBase, [this](TProject&) {
        if (const QString name = askName(); !name.isEmpty())
            m_session.addBase(name);
    });
    bindProjectChange(Act::ReplaceImage, [this](TProject&) { OnReplaceImage(); });
}

void AddCommands::bindToFolder(Act id, std::function<void(TResourcesDir&)> command) {
    bindProjectChange(id, [this, id, command = std::move(command)](TProject&) {
        TResourcesDir* folder = m_selection.currentFolder();
        if (!folder) {
            m_adder.showNoFolderNotice(id == Act::AddAnimation);
            return;
        }
        command(*folder);
        m_form.tree.expand(m_form.tree.projectModel().indexOf(folder));
    });
}

void AddCommands::bindFileKind(Act id, const QString& caption, const QString& filter, AddFiles add) {
    bindToFolder(id, [this, caption, filter, add](TResourcesDir& folder) {
        if (const QStringList files = m_files.openFiles(caption, m_session.lastDir(), filter); !files.isEmpty())
            std::invoke(add, m_adder, folder, files);
    });
}

QString AddCommands::askName() const {
    const auto check = [](const QString& name) { return isPortableName(name) ? QString() : localised(kNameRule); };
    return TAskNameDialog(m_prompts, window(), check).askName().toLower();
}

void AddCommands::AddImages(TResourcesDir& folder, bool withParameters) {
    const QStringList files = m_files.openFiles("Add image files", m_session.lastDir(), kImageFilter);
    if (files.isEmpty())
        return;
    const TImageResource* last = m_adder.addImages(folder, files, [this, withParameters] {
        CustomImgParamsDialog dialog(window());
        return withParameters && dialog.exec() == QDialog::Accepted ? dialog.parameters() : ImageParameters();
    });
    if (m_selection.shown<TImageResource>())
        m_form.tree.ShowItemInView(last);
}

void AddCommands::AddImagesFromFolder(TResourcesDir& folder) {
    const QString directory = m_files.folder("Выберите директорию с изображениями", m_session.lastDir());
    if (directory.isEmpty())
        return;
    const WaitCursor waiting;
    m_adder.addImagesFromFolder(folder, directory);
}

void AddCommands::AddMagicParticles(TResourcesDir& folder) {
    TCreateNewMPDialog dialog(m_prompts, m_files, window());
    if (dialog.exec() == QDialog::Accepted)
        m_adder.addMagicParticles(folder, dialog.configFilePath(), dialog.textureFilePath());
}

QString AddCommands::askConfigFile(const QString& filter) const {
    TCreateNewConfigDialog dialog(filter, m_prompts, m_files, window());
    return dialog.exec() == QDialog::Accepted ? dialog.configFilePath() : QString();
}

void AddCommands::OnReplaceImage() {
    const QString caption = "Замена изображений";
    const QString file = m_files.openFile(caption, m_session.lastDir(), kImageFilter);
    if (file.isEmpty())
        return;
    if (auto* image = m_selection.shown<TImageResource>())
        m_adder.replaceImage(*image, file);
    else
        m_prompts.warn(caption, "There is error adding image");
}

} // namespace tessarine::assets
