#pragma once

#include <string>
#include <vector>

namespace tessarine::viewer {

class ClipTable;
class GData;
class GRes;
class IGResModelManager;

/// Fills the file table, the clips and the list of models from a resource index. No number in it is trusted.
void readImageIndex(const GData& index, GRes& res, ClipTable& clips, IGResModelManager& models,
                    std::vector<std::string>& errors);

} // namespace tessarine::viewer
