#pragma once

#include <string_view>

// Each target hands one input to the real readers of a format and uses what they made of it. It passes by neither
// crashing, hanging nor failing an expectation. Its inputs lie in the folder of its name; where it reads several files,
// they follow each other as `writeFiles` says.

namespace tessarine::fuzz {

/// The engine's and the editors' XML readers and writers.
void xml(std::string_view input);
/// What a cabinet's server sends to the scoring plug-in, and its file of picked values.
void cabinet(std::string_view input);
/// A quiz, through TriviaImport into a database.
void quiz(std::string_view input);
/// The engine's JSON mirror.
void json(std::string_view input);
/// "app.icf" in the Viewer and in LevelComposer's options.
void icf(std::string_view input);
/// A resource index in the Viewer, LevelComposer and AssetComposer.
void resources(std::string_view input);
/// "res.dat", and the images and hit masks in it.
void pack(std::string_view input);
/// Project, layout, scene and device files and a saved game, played by the Viewer.
void game(std::string_view input);
// The same for scenes that are data of their own, with a run for each: the economy with its tasks and shops, hidden
// objects with their tools and anomalies, roads with their movers, the battle, and puzzles that are cut or walled.
void economy(std::string_view input);
void hiddenobjects(std::string_view input);
void isomap(std::string_view input);
void battle(std::string_view input);
void puzzles(std::string_view input);
/// The same files opened and saved by LevelComposer.
void project(std::string_view input);
/// The special data of an object, or a file of tasks, in LevelComposer's editors.
void specialdata(std::string_view input);
/// What the Viewer and LevelComposer's debugger send each other.
void debugger(std::string_view input);
/// A level file and a saved game, read and played by both bubble shooters.
void bubbles(std::string_view input);
/// A texts base in TextComposer, LevelComposer and the Viewer.
void texts(std::string_view input);
/// A number grid's level file, played.
void digitz(std::string_view input);
/// A pipes puzzle's level file, played.
void pipes(std::string_view input);
/// A drag box's layout, played.
void dragbox(std::string_view input);
/// A gem slider's level file, played.
void gemslider(std::string_view input);
/// A memo game's level file, played.
void memo(std::string_view input);
/// A puzzle's level file, played.
void jigsaw(std::string_view input);
/// A puzzle's saved board.
void jigsawsave(std::string_view input);
/// A word game's level, library and scores files, played.
void words(std::string_view input);
/// A translator's separated values.
void csv(std::string_view input);
/// ".obj", ".geo", ".group" and material files, through "viewer.db" into the Viewer.
void model(std::string_view input);
/// A jewel board's level file, and some moves on its board.
void jewels(std::string_view input);
/// The bytes of a link connection, cut into messages and routed by the hub.
void link(std::string_view input);
/// An effect archive, or its bare description, unpacked and made into packages.
void effect(std::string_view input);
/// One answer to every request of the cloud and of Facebook, also read as a patch, a picture and an ad configuration.
void answers(std::string_view input);
/// The index and the data of the picture cache, and "tvmstat.db".
void cache(std::string_view input);
/// A copy of the saved game from a platform's cloud, alone and against a local one.
void cloudcopy(std::string_view input);
/// Java's texts in the mobile extensions.
void javatext(std::string_view input);
/// A ".pvr" picture, which the JPEG XR encoder takes.
void pvr(std::string_view input);

} // namespace tessarine::fuzz
