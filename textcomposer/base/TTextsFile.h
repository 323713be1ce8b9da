#pragma once

#include "common/environment/Clock.h"
#include "common/environment/LockedSaves.h"
#include "common/files/Result.h"
#include "common/files/qt/Stamps.h"
#include "textcomposer/base/tree/TTextRecord.h"
#include "textcomposer/base/tree/TTreeModel.h"
#include "textcomposer/base/tree/TUrlRecord.h"

namespace tessarine::texts {

struct TextsSource;

/// Trees are walked by recursion, so a path from a file must not choose their depth.
inline constexpr int kDeepestPath = 200;

/// Paths are split at "/", so a name with one would be several folders at the next start.
[[nodiscard]] inline bool isFolderName(const QString& name) {
    return !name.isEmpty() && !name.contains('/');
}
/// Why a name was refused that `isFolderName` does not take.
inline constexpr char kFolderNameRule[] = "A folder needs a name without \"/\".";

struct TextCategory {
    QString tId;
    int n = 0;
};

struct TextCategoryList {
    int ntId = 0;
    std::vector<TextCategory> entries;
};

/// A texts base: the invisible root of its tree, with its languages, its ids and its file.
class TTextsFile : public TTextDirectory {
public:
    /// A base with the top folder "Untitled", an untranslatable folder and English.
    static std::unique_ptr<TTextsFile> newFile(Prompts& prompts, const Clock& clock);
    /// Fails for a file that cannot be read or is no texts base.
    static Result<std::unique_ptr<TTextsFile>> load(const QString& path, Prompts& prompts, const Clock& clock);

    /// Under a new path the top folder takes the file's name. A failure changes neither the file nor the base.
    /// With the lock of the save, it fails as `checkLock` does.
    Status save(const QString& path, SaveLock* lock = nullptr);

    /// Empty until the base has been saved.
    [[nodiscard]] const QString& fileName() const { return m_file.path; }
    /// Whether another program has written the file since it was read or saved here.
    [[nodiscard]] bool hasChangedOnDisk() const { return m_file.isOutdated(); }
    /// For a save, as `lockForSaving`.
    [[nodiscard]] std::unique_ptr<SaveLock> lock(const std::function<bool()>& mayReplace) {
        return lockForSaving({&m_file, 1}, mayReplace);
    }
    /// As `checkNotOvertaken`.
    Status checkLock(SaveLock& lock) const { return checkNotOvertaken(lock, {&m_file, 1}); }
    [[nodiscard]] TTreeModel& model() { return m_model; }
    [[nodiscard]] TTextDirectory& rootFolder() const { return *m_rootFolder; }
    [[nodiscard]] int nextId() const { return m_nextId; }
    /// The time as records store it.
    [[nodiscard]] QString now() const { return stampOf(m_clock.now(), kTextDateFormat); }

    /// Inside an untranslatable or a system folder the new one is of that kind, whatever `kind` says. A name that a
    /// folder of another kind has there is numbered.
    TTextDirectory& addDirectory(const QString& name, TTextDirectory& parent, ItemKind kind = ItemKind::Folder);
    TTextRecord& addTextRecord(const QString& name, TTextDirectory& folder, bool sort = true);
    TUrlRecord& addUrlRecord(const QString& name, TTextDirectory& folder, bool sort = true);
    /// The folder at `path` below `start`. Missing ones are made, of `kind`.
    TTextDirectory& folderByPath(TTextDirectory& start, const QString& path, ItemKind kind = ItemKind::Folder);

    [[nodiscard]] std::vector<TRecord*> recordsInFileOrder() const;
    /// Of records that share an id, the first in the file.
    [[nodiscard]] QHash<int, TRecord*> recordsById() const;
    void putLastInFile(TRecord& record) { record.sequence = ++m_lastSequence; }

    /// The codes of the enabled languages, in the order of the file.
    [[nodiscard]] QStringList enabledLanguages() const;
    /// English stays enabled whatever the list says.
    void setLanguages(const QStringList& codes);
    void convertArabic();

    /// The absolute path of the resource base whose images the records use; empty for none.
    [[nodiscard]] const QString& resourceFile() const { return m_resourceFile; }
    void setResourceFile(const QString& path) { m_resourceFile = path; }
    [[nodiscard]] QString categoriesFile() const { return m_header->attribute("cfile"); }
    void setCategoriesFile(const QString& path) { m_header->setAttribute("cfile", path); }
    [[nodiscard]] TextCategoryList categories() const;

    /// Whether this is the base of the system messages itself.
    [[nodiscard]] bool isSystemTexts() const { return m_header->intAttribute("systemTexts") == 1; }
    /// The time stamp of the system messages that were merged last.
    [[nodiscard]] QString updateStamp() const { return m_header->attribute("updateStamp"); }
    /// An empty stamp is ignored.
    void setUpdateStamp(const QString& stamp);

    /// The root element of the file without the folders and records.
    [[nodiscard]] const XmlElement& header() const { return *m_header; }

private:
    TTextsFile(Prompts& prompts, const Clock& clock);

    void adopt(TextsSource source, const QString& fallbackName);
    void readFolders(const XmlElement& element, TTextDirectory& parent);
    void completeHeader();
    void ensureUntranslatableFolder();
    template <typename Record>
    Record& addRecord(const QString& name, TTextDirectory& folder, bool sort);

    const Clock& m_clock;
    TTreeModel m_model;
    std::unique_ptr<XmlElement> m_header;
    TTextDirectory* m_rootFolder = nullptr;
    KnownFile m_file;
    QString m_resourceFile;
    /// What the file names on other computers, by the attributes. It is not followed here, but stays in the file.
    QMap<QString, QString> m_linksElsewhere;
    int m_nextId = 0;
    qint64 m_lastSequence = 0;
};

} // namespace tessarine::texts
