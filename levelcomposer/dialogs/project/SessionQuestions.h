#pragma once

#include "project/storage/ProjectPaths.h"
#include "project/storage/project/ProjectCreator.h"

#include <functional>
#include <optional>

namespace tessarine::level {

/// How a test run differs from the usual one. An empty text leaves the choice to the Viewer.
struct ViewerStartOptions {
    QString time;
    QString width;
    QString height;
};

/// What the project commands ask beyond a message box. Nothing, or false, means that the user has cancelled.
class SessionQuestions {
public:
    virtual ~SessionQuestions() = default;

    /// Offers the user's choices to `create` until that succeeds.
    virtual bool askNewProject(const std::function<bool(const NewProject&)>& create) = 0;
    [[nodiscard]] virtual std::optional<QString> askProjectName() = 0;
    [[nodiscard]] virtual std::optional<SaveMode> askSaveMode(SaveMode present) = 0;
    [[nodiscard]] virtual std::optional<ViewerStartOptions> askViewerOptions() = 0;
    /// Waits until AssetComposer has finished saving.
    [[nodiscard]] virtual bool awaitResourceSave() = 0;
    /// Whether a dialog or a menu is waiting for the user. The project must not change behind it.
    [[nodiscard]] virtual bool isAsking() const = 0;
};

} // namespace tessarine::level
