// Writes what the Viewer's classes say of their states and children, for LevelComposer: object_states FILE

#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"
#include "viewer/app/SceneClasses.h"
#include "viewer/core/Engine.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/fonts/GFontManager.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IdleRenderDevice.h"
#include "viewer/media/resources/GRes.h"

using namespace tessarine;
using namespace tessarine::viewer;

namespace {

/// No object is initialised here, so none asks for anything.
class IdleHost final : public Host {
public:
    std::filesystem::path userFolder() override { return {}; }
    void openUrl(const std::string&) override {}
    void quit(int) override {}
    void setCursorVisible(bool) override {}
    std::string deviceLanguage() override { return {}; }
    std::string deviceOs() override { return {}; }
    std::string deviceModel() override { return {}; }
};

void appendState(XmlElement& type, std::string_view name, std::string_view use) {
    XmlElement& state = type.append("state");
    // A string_view need not end in a zero byte, so the length is passed along.
    state.setAttribute("name", QString::fromUtf8(name.data(), static_cast<int>(name.size())));
    state.setAttribute("hint", QString::fromUtf8(use.data(), static_cast<int>(use.size())));
}

// "carriesChildren" is written only when it is "0"; an element without the attribute stands for a
// class that does carry children.
void describe(const GObject& object, XmlElement& type) {
    if (!object.carriesChildren)
        type.setAttribute("carriesChildren", "0");
    for (const StateName& state : object.stateNames()) {
        // A state without a description is left out of the file, so adding one to the class is
        // what makes the state appear.
        if (!state.use.empty())
            appendState(type, state.name, state.use);
    }
    // Adds "init" for an object that reports no such state itself, with a general description.
    if (!object.findStateName("init"))
        appendState(type, "init", "Reads its parameters anew");
}

// Builds an engine around an idle host and render device, just to create one object of each
// registered class and question it. Each part is declared after those it is built from, so
// destruction runs in the safe reverse order, engine first.
Status writeStates(const QString& path) {
    IdleHost host;
    SystemGameClock clock;
    IdleRenderDevice device;
    IGRender render(device);
    const GameConfig config;
    GRes resources;
    IGResImg images(resources, render, config);
    GFontManager fonts(render, config, {});
    Engine engine(host, clock, config, resources, images, fonts);
    // Has to come before the loop, which goes through the tags that the factory knows.
    registerSceneClasses(engine);

    XmlElement states("states");
    // The tag becomes the element's name, and object_reference finds a type's states by that name.
    // The objects get no parent.
    for (const std::string& tag : engine.factory.tags())
        describe(*engine.factory.Create(tag, engine, nullptr), states.append(QString::fromStdString(tag)));
    return writeFile(path, toXml(states), Durability::Derived);
}

} // namespace

int main(int argc, char** argv) {
    const Status written = argc == 2 ? writeStates(argv[1]) : Failure{"Usage: object_states FILE"};
    if (!written)
        qCritical("%s", written.reason().c_str());
    return written ? EXIT_SUCCESS : EXIT_FAILURE;
}
