#pragma once

#include <QStringList>

#include <optional>

namespace tessarine::assets {

/// AssetComposer [project file [hub port [save mode [id=N [1 for an exported project]]]]]
struct CommandLine {
    enum class SaveMode { None = 0, SaveBase = 1, RecreateMasks = 2 };

    /// `arguments` begin with the program's own name.
    explicit CommandLine(const QStringList& arguments);

    QString projectFile;
    int port;
    SaveMode saveMode;
    std::optional<int> itemId;
    bool exported;
};

} // namespace tessarine::assets
