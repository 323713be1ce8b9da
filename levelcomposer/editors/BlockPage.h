#pragma once

#include "levelcomposer/editors/EditorPage.h"
#include "project/model/ValueCodec.h"

namespace tessarine::level {

class ExtendedPropertyBrowser;

/// A tab of a `LevelDialog`: the blocks of one kind of the first level. Levels count from 0.
class BlockPage : public EditorPage {
    Q_OBJECT

public:
    using EditorPage::EditorPage;

    /// How many levels the dialog's boxes and buttons serve.
    [[nodiscard]] virtual int levelCount() const { return 0; }
    /// The kind that a level below the first lists and adds; empty for none.
    virtual void setKind(int /*level*/, const QString& /*kind*/) {}
    /// Whether the box of a level also decides what is shown, and so is of use to one who only looks.
    [[nodiscard]] virtual bool showsOneKind() const { return false; }
    [[nodiscard]] virtual bool hasSelection(int /*level*/) const { return false; }
    /// Whether the buttons may add and delete blocks of the first level.
    [[nodiscard]] virtual bool hasFixedRows() const { return true; }
    virtual void addBlock(int /*level*/) {}
    virtual void deleteBlock(int /*level*/) {}

    /// The tab has come to the front.
    virtual void activate() {}
    /// The text that the current row of the first browser names, or `kNoId`.
    [[nodiscard]] int currentTextId() const;

signals:
    void selectionChanged();

protected:
    /// The first that is made is the one whose current text counts.
    [[nodiscard]] ExtendedPropertyBrowser* createBrowser(const QString& name);

private:
    ExtendedPropertyBrowser* m_firstBrowser = nullptr;
};

} // namespace tessarine::level
