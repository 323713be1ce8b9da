#pragma once

// The images of a project's resource base, and records made from them.

#include "textcomposer/base/TTextsFile.h"

#include <QSet>
#include <QSize>

#include <list>

namespace tessarine::texts {

/// One image of the resource base.
struct TFrame {
    int id = 0;
    QString name;
    QString baseFolder;
    /// The folder within the resource base.
    QString dir;
    QString fileName;
    QSize cropSize;

    /// None when its name leads out of the resource base.
    [[nodiscard]] QString filePath() const;
};

/// Warns and gives nothing when the ".vova" file cannot be read.
[[nodiscard]] std::optional<std::vector<TFrame>> readFrames(const QString& path, Prompts& prompts);

/// The numbers that mean the same image in both resource bases, since one is a copy of the other. None when one of them
/// is missing.
[[nodiscard]] QSet<int> commonImages(const QString& path, const QString& otherPath, Prompts& prompts);

/// A folder of images that the writer may tick. A tick does not reach the folders inside.
struct ResourceFolder {
    QString name;
    bool checked = false;
    std::vector<TFrame> images;
    std::list<ResourceFolder> folders;
};

/// The images in their folders, below one named "root".
[[nodiscard]] ResourceFolder resourceTree(const std::vector<TFrame>& frames);

/// Fills a new base with the ticked folders at their places, and a record for each of their images but those with "+"
/// in the name.
void fillFromResources(TTextsFile& base, const ResourceFolder& root);

/// Adds a folder for each ticked one to `target`, with a record for each of its images.
void addTextRecords(TTextsFile& base, TTextDirectory& target, const ResourceFolder& root, bool attachImages);

} // namespace tessarine::texts
