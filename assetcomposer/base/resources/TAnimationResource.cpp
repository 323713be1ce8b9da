/*
 * Turns a set of picture files into the frames of an animation and keeps these, the play order and
 * the settings in step with the element in the base's document. Frames are matched with the
 * element's children by index, so a deletion has to remove both. Steps name frames by index too,
 * and are dropped or renumbered when frames go. Edits change the members first and then save,
 * which rewrites the whole element. alignToPivot ties each frame's offsets to the common pivot, so
 * whatever moves a frame or the pivot has to align again.
 */
#include "assetcomposer/base/resources/TAnimationResource.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/UserTexts.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/Translation.h"

#include <QFileInfo>

#include <algorithm>

namespace tessarine::assets {

namespace {

// Takes a copy because removing the spaces changes the string. "0, 1,,2" gives 0, 1, 2, since
// empty parts are skipped, while a part that is no number counts as 0.
std::vector<int> numbersOf(QString list) {
    std::vector<int> numbers;
    for (const QString& part : list.remove(' ').split(',', Qt::SkipEmptyParts))
        numbers.push_back(part.toInt());
    return numbers;
}

QString joined(const std::vector<TAnimationResource::Step>& order, int TAnimationResource::Step::*field,
               const QString& separator) {
    QStringList parts;
    for (const TAnimationResource::Step& step : order)
        parts << QString::number(step.*field);
    return parts.join(separator);
}

} // namespace

bool TAnimationResource::create(const QList<SourceFile>& files, bool filesInPlace) {
    QStringList misfits;
    for (const SourceFile& file : files) {
        // The comparison ignores case, so "Run.png" after "run.png" is reported and left out.
        if (frameOfFile(file.name)) {
            reportNotCopied(*this, file.path, framesDirectory() + '/' + file.name, "Two frames have this file name.");
            continue;
        }
        auto frame = std::make_unique<TFrame>(*this);
        const std::optional<QSize> size = frame->takeFile(file, frame->bs, true);
        if (!size)
            continue;
        // The first file that could be taken, not the first in the list, sets size and pivot. With
        // a default pivot of 50 and a cx of 10 the common pivot is 60, and alignToPivot gives the
        // frame its 50 back.
        if (m_frames.empty()) {
            m_sourceSize = *size;
            m_commonPivot = frame->defaultPivot(*size) + QPoint(frame->cx, frame->cy);
        } else if (*size != m_sourceSize) {
            misfits << file.name;
        }
        alignToPivot(*frame);
        // The count before the frame is added is the index it will have, so the step has to be
        // stored first.
        m_order.push_back({frameCount()});
        m_frames.push_back(std::move(frame));
    }
    // Fails only when files were given and none could be taken; an empty list makes an animation
    // without frames.
    if (m_frames.empty() && !files.isEmpty())
        return false;
    // With the files in place, placeLike compares the canvases and reports for itself.
    if (!filesInPlace)
        reportMisfits(misfits);
    createElement();
    writeXml();
    // Replaces the "," form that writeXml has just written. readOrder drops spaces, so both forms
    // read alike, and the next writeXml brings the "," form back.
    node().setAttribute("frames_order", joined(m_order, &Step::frame, ", "));
    return true;
}

void TAnimationResource::placeLike(const std::vector<TImageResource*>& images) {
    QStringList misfits;
    const auto canvasOf = [](const TImageResource& image) {
        // An image without a valid canvas is compared by the size of its frame.
        return image.canvas().isValid() ? image.canvas() : QSize(image.frame().cw, image.frame().ch);
    };
    for (const TImageResource* source : images) {
        const TFrame* image = &source->frame();
        TFrame* frame = frameOfFile(image->src);
        if (!frame)
            continue;
        // The pivot comes from the image whose file became the first frame, wherever that image
        // stands in the list.
        if (frame == m_frames.front().get())
            m_commonPivot = {image->cx + image->px, image->cy + image->py};
        if (canvasOf(*source) != canvasOf(*images.front()))
            misfits << image->src;
        // Its file may have been the whole canvas.
        frame->cx += image->cx - image->tx;
        frame->cy += image->cy - image->ty;
        // Grows width and height separately and never shrinks them: 100x80 with a canvas of 120x60
        // becomes 120x80. An invalid canvas changes nothing.
        m_sourceSize =
            m_sourceSize.expandedTo(source->canvas()).expandedTo({frame->cx + frame->cw, frame->cy + frame->ch});
    }
    reportMisfits(misfits);
    // Has to follow the loop, because px and py are worked out from the cx and cy changed there.
    setCommonPivot(m_commonPivot);
    writeXml();
}

void TAnimationResource::createFromElement(const XmlElement& element) {
    importElement(element);
    // Needed after the import, which sets the new id in the member only; the copied element holds
    // the old one until now.
    writeXml();
}

// The range check lets a selected index of -1 be passed without a test of its own.
TFrame* TAnimationResource::frame(int index) const {
    return index >= 0 && index < frameCount() ? m_frames[index].get() : nullptr;
}

TFrame* TAnimationResource::frameAtPosition(int position) const {
    return position >= 0 && position < std::ssize(m_order) ? frame(m_order[position].frame) : nullptr;
}

int TAnimationResource::frameDuration(int position) const {
    return position >= 0 && position < std::ssize(m_order) ? m_order[position].duration : kNormalDuration;
}

TFrame* TAnimationResource::frameOfFile(const QString& fileName) const {
    const auto found = std::ranges::find_if(
        m_frames, [&](const auto& frame) { return frame->src.compare(fileName, Qt::CaseInsensitive) == 0; });
    return found != m_frames.end() ? found->get() : nullptr;
}

void TAnimationResource::setOrder(std::vector<Step> order) {
    m_order = std::move(order);
    // Keeps the rule that every step names an existing frame: with three frames, an order of 0, 3,
    // 1 becomes 0, 1.
    std::erase_if(m_order, [this](const Step& step) { return !frame(step.frame); });
    save();
}

bool TAnimationResource::takeFrameFile(TFrame& frame, const SourceFile& file, int border, QStringList& misfits) {
    // Permission is asked only for a frame that has a picture already; a new frame has an empty
    // src and passes.
    if (!frame.src.isEmpty() && !rootBase().mayReplacePictures())
        return false;
    const std::optional<QSize> size = frame.takeFile(file, border, true);
    if (!size)
        return false;
    // While the animation's size is unknown, -1 each, no file counts as a misfit. A misfit is
    // still taken, and the size stays as it was.
    if (m_sourceSize.isValid() && *size != m_sourceSize)
        misfits << file.name;
    frame.bss = true;
    alignToPivot(frame);
    return true;
}

void TAnimationResource::reportMisfits(const QStringList& misfits) const {
    if (!misfits.isEmpty()) {
        reportError(*this,
                    localised("Size of the imgs:\n") + misfits.join(", ") +
                        localised("\nare different from animation size,so you must check pivot points of this imgs!"));
    }
}

void TAnimationResource::addFrames(const QList<SourceFile>& files) {
    const TProject::Batch batch(project());
    QStringList misfits;
    bool replacesAll = false;
    for (const SourceFile& file : files) {
        TFrame* existing = frameOfFile(file.name);
        // A file can lie in the directory without belonging to a frame, so the disk is checked as
        // well.
        if (existing || QFileInfo::exists(framesDirectory() + '/' + file.name)) {
            const Answer answer = askToReplace(context().prompts, file.path, files.size() > 1 ? &replacesAll : nullptr);
            // Cancel ends the loop only: files taken before it stay, and are reported and saved
            // below.
            if (answer == Answer::Cancel)
                break;
            if (answer != Answer::Yes)
                continue;
        }
        if (existing) {
            // takeFrameFile sets bss to true when it succeeds, so the frame's own value is kept
            // here and put back.
            const bool ownBorder = existing->bss;
            takeFrameFile(*existing, {file.path, existing->src}, existing->bs, misfits);
            existing->bss = ownBorder;
        } else if (auto added = std::make_unique<TFrame>(*this); takeFrameFile(*added, file, 0, misfits)) {
            // Only a frame whose file was taken gets here. writeXml later appends its child at the
            // same index.
            m_frames.push_back(std::move(added));
        }
    }
    reportMisfits(misfits);
    save();
}

bool TAnimationResource::replaceFrameFile(int index, const SourceFile& file) {
    TFrame* replaced = frame(index);
    if (!replaced)
        return false;
    // Read before takeFrameFile, which may give the frame another file name.
    const QString old = replaced->filePath();
    const QString target = framesDirectory() + '/' + file.name;
    const bool sameFile = target.compare(old, Qt::CaseInsensitive) == 0;
    if (!sameFile && (frameOfFile(file.name) || QFileInfo::exists(target))) {
        reportError(*this, QString("File: %1\nalready exists in animation!").arg(target));
        return false;
    }

    QStringList misfits;
    // For the same file the frame's spelling wins: "Run.png" replaced by "run.png" stays
    // "Run.png". After a failure nothing is removed or saved.
    if (!takeFrameFile(*replaced, {file.path, sameFile ? replaced->src : file.name}, 0, misfits))
        return false;
    // Under the same name the old path is that of the picture just taken, so it must not be
    // removed.
    if (!sameFile)
        removeOnceSaved(*this, old);
    save();
    if (!misfits.isEmpty()) {
        reportError(*this,
                    localised("Size of the img:\n") + file.name +
                        localised("\nare different from animation size,so you must check pivot point of this img!"));
    }
    return true;
}

void TAnimationResource::takeNewVersions(const std::function<bool(TFrame&)>& isDue) {
    int changed = 0;
    int largest = 0;
    Canvas seen;
    for (const auto& frame : m_frames) {
        // Frames that are not due are not asked at all, and an empty result counts as unchanged.
        const std::optional<Canvas> canvas = isDue(*frame) ? frame->takeNewVersion(m_sourceSize) : std::nullopt;
        changed += canvas ? 1 : 0;
        // Its size tells most exactly by how much all were scaled.
        if (const int side = std::max(frame->cw, frame->ch); canvas && side > largest) {
            largest = side;
            seen = *canvas;
        }
    }
    if (changed == 0)
        return;
    // What is added later will come from the new canvas.
    if (changed == frameCount()) {
        m_sourceSize = seen.size;
        m_commonPivot = seen.pivot;
        for (const auto& frame : m_frames) {
            frame->cx = m_commonPivot.x() - frame->px;
            frame->cy = m_commonPivot.y() - frame->py;
        }
    }
    save();
}

void TAnimationResource::deleteFrames(const QList<int>& indexes) {
    // Runs from the end, so that an erased frame does not shift those still to be visited.
    // Duplicate or out-of-range entries in the list do no harm.
    for (int index = frameCount() - 1; index >= 0; --index) {
        if (!indexes.contains(index))
            continue;
        // Copied because the next line destroys the frame.
        const QString file = m_frames[index]->src;
        m_frames.erase(m_frames.begin() + index);
        node().take(*node().children()[index]);
        // Asked after the erasure, so the frame itself no longer counts and a file shared with
        // another frame stays.
        if (!frameOfFile(file))
            removeOnceSaved(*this, framesDirectory() + '/' + file);
        // Deleting frame 1 from the order 0, 1, 2, 1 first leaves 0, 2 and then, as later indexes
        // move down, 0, 1.
        std::erase_if(m_order, [index](const Step& step) { return step.frame == index; });
        for (Step& step : m_order)
            step.frame -= step.frame > index ? 1 : 0;
    }
    m_selectedFrame = -1;
    save();
}

void TAnimationResource::setFps(int fps) {
    m_fps = fps;
    save();
}

void TAnimationResource::setLoop(bool loop) {
    m_loop = loop;
    save();
}

void TAnimationResource::setAlwaysOne(bool alwaysOne) {
    m_alwaysOne = alwaysOne;
    save();
}

void TAnimationResource::setRotationMode(bool fixed) {
    m_rotationMode = fixed;
    save();
}

void TAnimationResource::setTextureMode(int mode) {
    m_textureMode = mode;
    save();
}

// Keeps cx + px equal to the common pivot, and the same for y: a pivot of 60 and a cx of 10 give a
// px of 50.
void TAnimationResource::alignToPivot(TFrame& frame) const {
    frame.px = m_commonPivot.x() - frame.cx;
    frame.py = m_commonPivot.y() - frame.cy;
}

void TAnimationResource::setCommonPivot(QPoint pivot) {
    m_commonPivot = pivot;
    for (const auto& frame : m_frames)
        alignToPivot(*frame);
}

QPoint TAnimationResource::pivot() const {
    if (!m_frameEditMode)
        return m_commonPivot;
    const TFrame* selected = frame(m_selectedFrame);
    return selected ? QPoint(selected->px, selected->py) : QPoint();
}

// In frame edit mode the common pivot stays and the frame shifts instead: with a common pivot of
// 60, a new pivot of 45 gives a cx of 15. Without a selected frame nothing moves, but a requested
// save still happens.
void TAnimationResource::setPivot(QPoint pivot, bool save) {
    if (!m_frameEditMode) {
        setCommonPivot(pivot);
    } else if (TFrame* selected = frame(m_selectedFrame)) {
        selected->cx = m_commonPivot.x() - pivot.x();
        selected->cy = m_commonPivot.y() - pivot.y();
        alignToPivot(*selected);
    }
    if (save)
        this->save();
}

QStringList TAnimationResource::ownedFiles() const {
    QStringList files;
    // Paths start with the animation's name because the base class puts only the parent directory
    // before them.
    for (const auto& frame : m_frames)
        files << name() + '/' + frame->src;
    return files;
}

bool TAnimationResource::fileExists() const {
    return std::ranges::all_of(m_frames, [](const auto& frame) { return QFileInfo::exists(frame->filePath()); });
}

bool TAnimationResource::canMoveTo(const QString& directory) const {
    // Without frames there are no files that could collide.
    return m_frames.empty() || isFreeForMove(framesDirectory(), directory + '/' + name());
}

bool TAnimationResource::setName(const QString& name) {
    if (name == this->name())
        return true;
    if (!enclosingFolder()->checkFolderName(name, this))
        return false;
    const QString old = framesDirectory();
    std::vector<FileMove> moves;
    for (const auto& frame : m_frames)
        moves.push_back({frame->filePath(), directory() + '/' + name + '/' + frame->src});
    // The files move while the old name still holds, so after a failure the name and the directory
    // still agree.
    if (!moveFiles(*this, moves))
        return false;
    removeDirectoryIfEmpty(*this, old);
    return TBaseResource::setName(name);
}

void TAnimationResource::readXml(XmlElement& element) {
    TBaseResource::readXml(element);
    m_frames.clear();
    for (const auto& child : element.children())
        m_frames.emplace_back(std::make_unique<TFrame>(*this))->readXml(*child);

    const TFrame* first = frame(0);
    // An element without these attributes takes the pivot from its first frame, which is why the
    // frames are read before.
    m_commonPivot = {element.intAttribute("offpx", first ? first->cx + first->px : 0),
                     element.intAttribute("offpy", first ? first->cy + first->py : 0)};
    m_sourceSize = {element.intAttribute("sw", -1), element.intAttribute("sh", -1)};
    m_fps = element.intAttribute("fps");
    m_loop = element.intAttribute("loop") > 0;
    m_textureMode = element.intAttribute("tm", -1);
    m_rotationMode = element.intAttribute("rm") != 0;
    m_alwaysOne = element.intAttribute("alwaysOne") != 0;
    // Comes after the frames, because steps whose frame does not exist are dropped.
    readOrder(element);
}

void TAnimationResource::readOrder(const XmlElement& element) {
    const std::vector<int> indexes = numbersOf(element.attribute("frames_order"));
    std::vector<int> durations = numbersOf(element.attribute("frames_duration"));
    // Missing durations become 100 and surplus ones are cut off.
    durations.resize(indexes.size(), kNormalDuration);
    m_order.clear();
    for (std::size_t position = 0; position < indexes.size(); ++position) {
        // Index and duration are paired by position before a step is dropped: with two frames,
        // "0,5,1" and "100,50,200" give frame 0 with 100 and frame 1 with 200.
        if (frame(indexes[position]))
            m_order.push_back({indexes[position], durations[position]});
    }
}

void TAnimationResource::writeXml() {
    XmlElement& element = node();
    TBaseResource::writeXml();
    writeOrder();
    for (std::size_t index = 0; index < m_frames.size(); ++index) {
        TFrame& frame = *m_frames[index];
        // Existing children are reused by index; frames added since the last write get a new one.
        XmlElement& child = index < element.children().size() ? *element.children()[index] : element.append("img");
        frame.writeXml(child, use());
        // An animation knows no platforms, and Export asks its frames.
        frame.rm.set(m_rotationMode);
        frame.rm.writeCommon(child);
    }
    element.setAttribute("loop", m_loop);
    element.setAttribute("fps", m_fps);
    element.setAttribute("offpx", m_commonPivot.x());
    element.setAttribute("offpy", m_commonPivot.y());
    element.setAttribute("sw", m_sourceSize.width());
    element.setAttribute("sh", m_sourceSize.height());
    // Leaving the attribute out makes readXml return to -1.
    if (m_textureMode < 0)
        element.removeAttribute("tm");
    else
        element.setAttribute("tm", m_textureMode);
    element.setAttribute("rm", m_rotationMode);
    writeFlag(element, "alwaysOne", m_alwaysOne);
}

void TAnimationResource::writeOrder() {
    node().setAttribute("frames_order", joined(m_order, &Step::frame, ","));
    // Without the attribute readOrder fills in 100 for each step, so nothing is lost.
    if (std::ranges::all_of(m_order, [](const Step& step) { return step.duration == kNormalDuration; }))
        node().removeAttribute("frames_duration");
    else
        node().setAttribute("frames_duration", joined(m_order, &Step::duration, ","));
}

void TAnimationResource::OnDelete(Files files) {
    // Detaches the element, so node() must not be used afterwards. The frames themselves are still
    // there for the log.
    TBaseResource::OnDelete(files);
    if (files == Files::Keep)
        return;
    for (const auto& frame : m_frames)
        logDeletion("TAnimationResource", frame->src);
    removeDirectoryIfEmpty(*this, framesDirectory());
}

} // namespace tessarine::assets
