#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"

namespace tessarine::viewer {

/// What the player needs of a ".ridova" file. Folders are empty or end with "/".
struct ProjectFile {
    enum class Storage { OneFile, Split, SplitOnDemand, ScreenFiles };
    struct Layout {
        std::string name;
        std::string file;
        GVec2f size;
    };

    /// A failure may leave lines with its details in `errors`.
    static Result<ProjectFile> load(const std::string& fileName, std::vector<std::string>& errors);

    std::string rootDir;
    std::string imagesDir;
    std::string resourceBaseFile;
    /// The folder of "viewer.db".
    std::string databaseDir;
    std::string textsDir;
    /// Empty for a project without texts.
    std::string textsFile;
    /// One more than the highest object id.
    int objectCount = 0;
    Storage storage = Storage::OneFile;
    /// Never empty.
    std::vector<Layout> layouts;
    /// Of the screens in the project's folders, depth first.
    std::vector<int> screenIds;
};

/// Adds the three lines that say why a file could not be read.
void addFileErrors(std::vector<std::string>& errors, const std::string& operation, const std::string& what,
                   const LoadResult& result);

} // namespace tessarine::viewer
