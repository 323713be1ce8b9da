#include "viewer/widgets/basic/BasicWidgets.h"

#include "viewer/core/Engine.h"
#include "viewer/media/resources/GRes.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/GCheckBox.h"
#include "viewer/widgets/basic/GGroupBox.h"
#include "viewer/widgets/basic/GImage.h"
#include "viewer/widgets/basic/GRectangle.h"
#include "viewer/widgets/basic/controls/GEdit.h"
#include "viewer/widgets/basic/controls/GImagePicker.h"
#include "viewer/widgets/basic/controls/GWebView.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GProgress.h"
#include "viewer/widgets/basic/displays/GSlider.h"
#include "viewer/widgets/basic/displays/GTimer.h"
#include "viewer/widgets/basic/system/GCustomPackageDownloaderHandler.h"
#include "viewer/widgets/basic/system/GGame.h"
#include "viewer/widgets/basic/system/GGameData.h"
#include "viewer/widgets/basic/system/GPackageDownloader.h"
#include "viewer/widgets/basic/system/GSysObject.h"
#include "viewer/widgets/basic/text/GText.h"

namespace tessarine::viewer {

void registerBasicWidgets(Engine& engine) {
    engine.factory.Register<GButton>();
    engine.factory.Register<GCheckBox>();
    engine.factory.Register<GCounter>();
    engine.factory.Register<GEdit>();
    engine.factory.Register<GGame>();
    engine.factory.Register<GGameData>();
    engine.factory.Register<GGroupBox>();
    engine.factory.Register<GImage>();
    engine.factory.Register<GImagePicker>();
    engine.factory.Register<GProgress>();
    engine.factory.Register<GRectangle>();
    engine.factory.Register<GSlider>();
    engine.factory.Register<GSysObject>();
    engine.factory.Register<GText>();
    engine.factory.Register<GTimer>();
    engine.factory.Register<GWebView>();

    engine.services.registerService<GCustomPackageDownloaderHandler>(engine);
    engine.resources.setDownloader(
        [&engine, downloader = GPackageDownloader()](const std::string& url, int pack) mutable {
            return engine.rootDir + downloader.getPackDir(url, pack);
        });
}

} // namespace tessarine::viewer
