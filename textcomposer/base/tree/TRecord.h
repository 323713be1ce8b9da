#pragma once

#include "common/formats/xml/XmlElement.h"
#include "textcomposer/base/tree/TTreeItem.h"

namespace tessarine::texts {

/// What an element of the file held that this program has no use for. It is written back as it was.
struct UnknownXml {
    std::vector<XmlElement::Attribute> attributes;
    std::vector<std::shared_ptr<const XmlElement>> children;
};

/// What text and url records share: the id by which a game refers to them.
class TRecord : public TTreeItem {
public:
    int id = 0;
    /// Orders the records in the file, whatever their folders.
    qint64 sequence = 0;
    UnknownXml unknown;

protected:
    using TTreeItem::TTreeItem;
};

} // namespace tessarine::texts
