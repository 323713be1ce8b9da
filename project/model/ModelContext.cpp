#include "project/model/ModelContext.h"

#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"
#include "project/model/ProjectDocument.h"

#include <QRandomGenerator>

#include <limits>

namespace tessarine::level {
namespace {

class NoResources : public ResourceLookup {
public:
    std::optional<ImageGeometry> imageGeometry(int) const override { return std::nullopt; }
    std::optional<QList<QSize>> textureSizes(int) const override { return std::nullopt; }
    TextAttachments textAttachments(int) const override { return {}; }
};

} // namespace

ModelContext::ModelContext(ProjectDocument& document, const ObjectTypeSets& sets, Prompts& prompts)
    : m_document(document), m_sets(sets), m_prompts(prompts) {
    startRun();
}

const ResourceLookup& ModelContext::resources() const {
    static const NoResources none;
    return m_resources ? *m_resources : none;
}

ModelContext::ImageReport::ImageReport(ModelContext& context, Tell tell) : m_context(context), m_tell(tell) {
    ++m_context.m_imageReports;
    if (tell == Tell::All)
        m_context.m_toldImages.clear();
}

ModelContext::ImageReport::~ImageReport() {
    if (--m_context.m_imageReports > 0)
        return;
    const QList<int> missing = std::exchange(m_context.m_missingImages, {});
    if (m_tell != Tell::Nothing)
        showMissingImages(m_context.m_prompts, missing);
}

void ModelContext::reportMissingImage(int imageId, bool isChosen) {
    if (!isChosen && m_toldImages.contains(imageId))
        return;
    m_toldImages.insert(imageId);
    const ImageReport report(*this, ImageReport::Tell::News);
    m_missingImages << imageId;
}

int ModelContext::createID() {
    if (m_ids)
        return m_ids->createID();
    const int id = m_document.nextId();
    if (id == std::numeric_limits<int>::max())
        return kNoId;
    m_document.setNextId(id + 1);
    return id;
}

int ModelContext::createIDOrKeep(int sourceId, CopyIds& ids) {
    if (ids.keepIds)
        return sourceId;
    if (const auto known = ids.copiedIdMap.constFind(sourceId); ids.reuseIds && known != ids.copiedIdMap.constEnd())
        return *known;
    const int id = createID();
    if (id >= 0)
        ids.copiedIdMap[sourceId] = id;
    return id;
}

void ModelContext::startRun() {
    m_run = QRandomGenerator::system()->bounded(1U, std::numeric_limits<quint32>::max());
}

void ModelContext::record(ModelEdit edit) {
    if (m_history && !m_replaying)
        m_history->record(std::move(edit));
}

} // namespace tessarine::level
