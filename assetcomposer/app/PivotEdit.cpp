/*
 * Takes a snapshot of the pivots of an image or animation, against which a later edit in memory is
 * compared, written or undone. The constructor reads the frames, an animation's common pivot and
 * the XML text of the resource; hasChanges takes a second snapshot, while keep and
 * restoreItemPivots are the two ways to end an edit.
 */
#include "assetcomposer/app/PivotEdit.h"

#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/formats/xml/XmlText.h"

namespace tessarine::assets {

PivotEdit::PivotEdit(TBaseResource& resource) : m_resource(resource), m_elementText(toXml(resource.node())) {
    const auto remember = [this](TFrame* frame) {
        m_framePivots.push_back({frame, {frame->px, frame->py}, {frame->cx, frame->cy}});
    };
    if (const auto* animation = dynamic_cast<TAnimationResource*>(&resource)) {
        m_commonPivot = animation->commonPivot();
        for (int index = 0; index < animation->frameCount(); ++index)
            remember(animation->frame(index));
    } else if (TFrame* frame = resource.previewFrame()) {
        remember(frame);
    }
}

bool PivotEdit::hasChanges() const {
    const PivotEdit now(m_resource);
    // Frame pointers are compared too, so added, removed or reordered frames count as a change.
    // The XML text does not.
    return now.m_commonPivot != m_commonPivot || now.m_framePivots != m_framePivots;
}

void PivotEdit::keep() const {
    if (auto* image = dynamic_cast<TImageResource*>(&m_resource))
        image->writeImageXml();
    else
        m_resource.writeXml();
    m_resource.rootBase().autoSave();
}

void PivotEdit::restoreItemPivots() const {
    if (auto* animation = dynamic_cast<TAnimationResource*>(&m_resource))
        animation->setCommonPivot(m_commonPivot);
    // Runs after setCommonPivot, so the recorded values of the frames have the last word.
    for (const auto& [frame, pivot, cropOffset] : m_framePivots) {
        frame->px = pivot.x();
        frame->py = pivot.y();
        frame->cx = cropOffset.x();
        frame->cy = cropOffset.y();
    }
    // Another edit may have written the element in between, and the discarded pivots with it.
    if (toXml(m_resource.node()) != m_elementText)
        m_resource.save();
}

} // namespace tessarine::assets
