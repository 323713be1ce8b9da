/*
 * Opens the composer's main window on a temporary sample file, with prompts, file dialogs, clock
 * and link replaced by test objects.
 */
#pragma once

#include "tests/support/programs/RecordingLink.h"
#include "tests/support/qt/ScriptedFileChooser.h"
#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/app/TTextComposer.h"

#include <QAction>

namespace tessarine::test {

/// The main window with the sample base open, and fakes for the world around it.
struct WindowTest : testing::Test {
    QtTemporaryFolder folder;
    RecordingPrompts prompts;
    ScriptedFileChooser files;
    ManualClock clock;
    RecordingLink link{peer::kTextComposer};
    // The window takes the fakes above it, so they have to be declared first: members are built in
    // this order and destroyed in reverse.
    texts::TTextComposer window{{prompts, files, clock, link}, {}};
    texts::TextsSession& session = window.session();

    WindowTest() { session.openTextsOrProject(folder.write("texts.xml", textsFileWith(kSampleRecords))); }
    ~WindowTest() override { texts::Settings().clear(); }

    QAction& action(const char* name) { return *window.findChild<QAction*>(name); }
    texts::TTextRecord& text(int id) const { return textRecord(*session.base(), id); }
};

} // namespace tessarine::test
