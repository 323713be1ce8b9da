#pragma once

#include "viewer/base/GData.h"

namespace tessarine::viewer {

class Engine;
class GScreen;
class GStage;

/// Turns the elements of layout and scene files into objects in the id table. They are attached when their screen is
/// initialised. An element with a bad id is left out with a line in `errors`.
class SceneBuilder {
public:
    SceneBuilder(Engine& engine, std::vector<std::string>& errors) : m_engine(engine), m_errors(errors) {}

    GStage* createStage(const GDataPtr& element, const std::string& fileName);
    /// Also adds it to the engine's list of screens.
    GScreen* createScreen(const GDataPtr& element, const std::string& fileName);

private:
    void createSceneObjects(const GData& parent, const std::string& fileName);
    bool checkId(const GData& element, const char* kind, const std::string& fileName);

    Engine& m_engine;
    std::vector<std::string>& m_errors;
};

} // namespace tessarine::viewer
