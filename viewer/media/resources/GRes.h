#pragma once

#include "common/formats/sqlite/Database.h"
#include "viewer/media/resources/GResFile.h"
#include "viewer/media/resources/ResStream.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tessarine::viewer {

class GData;
class IGResImg;
class ISoundManager;

/// The resource base: knows the project's files and packs, and serves their bytes. Folders are empty or end in "/".
class GRes {
public:
    struct PackInfo {
        /// Downloaded content.
        bool remote = false;
        std::string url;
        std::string md5;
    };
    /// The folder of the downloaded pack with this address and number.
    using PackFolders = std::function<std::string(const std::string& url, int pack)>;

    /// Also connects "viewer.db" in `dbDir`. False when there is no packed data, which leaves the loose files.
    bool open(const std::string& dbDir, const std::string& baseDir, const std::string& resFileName);
    void setDownloader(PackFolders folders) { m_packFolders = std::move(folders); }
    /// Reads the resource index in place of the last one. `sounds` may be null.
    void loadDB(const std::string& baseDir, const std::string& indexName, ISoundManager* sounds, IGResImg& images,
                std::vector<std::string>& errors);

    [[nodiscard]] const std::string& baseDir() const { return m_baseDir; }
    [[nodiscard]] const std::vector<PackInfo>& packs() const { return m_packs; }
    [[nodiscard]] std::string packDir(int pack) const;
    [[nodiscard]] std::string getPackFilePath(int pack) const { return packDir(pack) + m_resFileName; }
    /// Where the file lies when it is not packed.
    [[nodiscard]] std::string loosePath(const GResFile& file) const;
    /// The path of `name` below `folder`; empty, and logged, for a name that leads out of it.
    [[nodiscard]] static std::string containedFile(const std::string& folder, const std::string& name);
    /// Null without "viewer.db".
    [[nodiscard]] sql::Database* database() { return m_database ? &*m_database : nullptr; }

    /// The bytes of a packed file.
    [[nodiscard]] std::optional<std::string> getResData(int pack, int fid);
    /// A packed file to read piece by piece; `owner` names the reader in the log.
    [[nodiscard]] std::optional<ResStream> setSeekToResData(const std::string& owner, int pack, int fid);
    /// The packed bytes, else those of the loose file. A failure names the files that were tried.
    Result<std::string> read(const GResFile& file);
    /// The same through `setSeekToResData`, as PNG files are read.
    Result<std::string> readStreamed(const GResFile& file, const std::string& owner);

    /// Null when the id names no file of this kind.
    [[nodiscard]] GResFile* findFile(int fid, std::optional<GResFile::Kind> kind = {}) const;
    /// The project's font of this number, or null.
    [[nodiscard]] const GFontFile* findFont(int number) const;
    [[nodiscard]] const std::map<int, std::unique_ptr<GResFile>>& files() const { return m_files; }
    /// Drops a file whose id is taken, negative or above the index's highest.
    void addFile(std::unique_ptr<GResFile> file);
    /// Gives a file made while the game runs a free id.
    void addRuntimeFile(std::unique_ptr<GResFile> file);
    void removeFile(int fid) { m_files.erase(fid); }

private:
    Result<std::string> readLoose(const GResFile& file) const;
    bool connect(const std::string& dir);
    void readPacks(const GData& index);
    [[nodiscard]] std::shared_ptr<BaseFileHandler> getFreeResHandler(int pack, const std::string& owner);
    [[nodiscard]] std::shared_ptr<BaseFileHandler> openHandler(int pack, const std::string& path);

    std::string m_baseDir;
    std::string m_resFileName = "res.dat";
    PackFolders m_packFolders;
    std::vector<PackInfo> m_packs{PackInfo{}};
    std::vector<std::shared_ptr<BaseFileHandler>> m_handlers;
    std::map<int, std::unique_ptr<GResFile>> m_files;
    int m_maxIntFid = 0;
    std::optional<sql::Database> m_database;
};

} // namespace tessarine::viewer
