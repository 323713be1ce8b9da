#pragma once

#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/base/resources/TFrame.h"

#include <QList>

#include <functional>

namespace tessarine::assets {

class TImageResource;

/// Frames in a directory named after the animation, an order to play them in, and one pivot for all.
class TAnimationResource : public TBaseResource {
public:
    static constexpr int kNormalDuration = 100;

    /// One position of the play order.
    struct Step {
        /// An index into the frames.
        int frame = 0;
        /// In percent of the frame period.
        int duration = kNormalDuration;
        bool operator==(const Step&) const = default;
    };

    using TBaseResource::TBaseResource;

    /// With `filesInPlace`, `placeLike` comes next.
    [[nodiscard]] bool create(const QList<SourceFile>& files, bool filesInPlace);
    /// Puts each frame where the image that had its file was cropped from, and the pivot where that of the first one
    /// was.
    void placeLike(const std::vector<TImageResource*>& images);
    /// Takes over another base's element, whose frames have been copied to this animation's directory.
    void createFromElement(const XmlElement& element);

    [[nodiscard]] int frameCount() const { return static_cast<int>(m_frames.size()); }
    /// Null outside the range. A frame keeps its address until it is deleted.
    [[nodiscard]] TFrame* frame(int index) const;
    [[nodiscard]] TFrame* frameAtPosition(int position) const;
    [[nodiscard]] int frameDuration(int position) const;
    /// Every step names a frame that exists.
    [[nodiscard]] const std::vector<Step>& order() const { return m_order; }

    // These write the element and request a save.
    void setOrder(std::vector<Step> order);
    /// Asks about each file that is there already. New frames do not join the order.
    void addFrames(const QList<SourceFile>& files);
    bool replaceFrameFile(int index, const SourceFile& file);
    /// Has the frames show what another program has saved into those of their files that `isDue` names.
    void takeNewVersions(const std::function<bool(TFrame&)>& isDue);
    /// Deletes the frames, their files and their steps.
    void deleteFrames(const QList<int>& indexes);
    void setFps(int fps);
    void setLoop(bool loop);
    void setAlwaysOne(bool alwaysOne);
    void setRotationMode(bool fixed);
    void setTextureMode(int mode);

    [[nodiscard]] int fps() const { return m_fps; }
    [[nodiscard]] bool loop() const { return m_loop; }
    [[nodiscard]] bool alwaysOne() const { return m_alwaysOne; }
    [[nodiscard]] bool rotationMode() const { return m_rotationMode; }
    /// -1 for none.
    [[nodiscard]] int textureMode() const { return m_textureMode; }
    /// "sw" and "sh": the size of the first source file; -1 each when unknown.
    [[nodiscard]] QSize sourceSize() const { return m_sourceSize; }

    /// "offpx" and "offpy": the pivot in the uncropped source pictures.
    [[nodiscard]] QPoint commonPivot() const { return m_commonPivot; }
    /// Sets it and lets every frame's pivot follow; writes nothing.
    void setCommonPivot(QPoint pivot);
    /// In this mode `pivot` and its setters are about the selected frame alone.
    void setFrameEditMode(bool on) { m_frameEditMode = on; }
    /// -1 for none.
    void setSelectedFrame(int index) { m_selectedFrame = index; }
    [[nodiscard]] QPoint pivot() const override;
    void setPivotX(int x, bool save) override { setPivot({x, pivot().y()}, save); }
    void setPivotY(int y, bool save) override { setPivot({pivot().x(), y}, save); }

    [[nodiscard]] ItemType type() const override { return ItemType::Animation; }
    [[nodiscard]] QString iconName() const override { return "animation"; }
    [[nodiscard]] TFrame* previewFrame() override { return frame(0); }
    [[nodiscard]] QString framesDirectory() const override { return directory() + '/' + name(); }
    [[nodiscard]] QStringList ownedFiles() const override;
    [[nodiscard]] bool fileExists() const override;
    [[nodiscard]] bool canMoveTo(const QString& directory) const override;
    /// The frames move to a directory of the new name.
    bool setName(const QString& name) override;
    void readXml(XmlElement& element) override;
    void writeXml() override;

protected:
    void OnDelete(Files files) override;

private:
    void setPivot(QPoint pivot, bool save);
    void alignToPivot(TFrame& frame) const;
    [[nodiscard]] TFrame* frameOfFile(const QString& fileName) const;
    /// Adds the file's name to `misfits` when its size is not the animation's.
    bool takeFrameFile(TFrame& frame, const SourceFile& file, int border, QStringList& misfits);
    void reportMisfits(const QStringList& misfits) const;
    void readOrder(const XmlElement& element);
    void writeOrder();

    std::vector<std::unique_ptr<TFrame>> m_frames;
    std::vector<Step> m_order;
    QPoint m_commonPivot;
    QSize m_sourceSize;
    int m_fps = 60;
    int m_textureMode = -1;
    int m_selectedFrame = -1;
    bool m_loop = false;
    bool m_rotationMode = false;
    bool m_alwaysOne = false;
    bool m_frameEditMode = false;
};

} // namespace tessarine::assets
