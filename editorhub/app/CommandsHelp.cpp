#include "editorhub/app/CommandsHelp.h"

#include "common/environment/Translation.h"

namespace tessarine::hub {

namespace {

struct CommandHelp {
    const char* word;
    const char* description;
};

/// In the order of the command numbers.
constexpr CommandHelp kCommands[] = {
    {"GETPORT", "получить порт под проект"},
    {"REGISTER", "зарегестрировать редактор под проект"},
    {"START_EDITOR", "запустить редактор"},
    {"STOP_EDITOR", "остановить редактор"},
    {"SHOW_ERROR", "вывести сообщение об ошибке"},
    {"EDITOR_ON_TOP", "сделать окно редактора активным"},
    {"CHECK_RESOURCE_USAGE", "проверить используются ли ресурсы в проекте"},
    {"CHECK_USAGE", "проверить используются ли тексты в проекте"},
    {"TEXTCOMPOSER_STARTED", "Text Composer запущен"},
    {"ASSETCOMPOSER_STARTED", "Asset Composer запущен"},
    {"TEXTCOMPOSER_STOPED", "Text Composer остановлен"},
    {"ASSETCOMPOSER_STOPED", "Asset Composer остановлен"},
    {"LEVELCOMPOSER_STOPED", "Level Composer остановлен"},
    {"TEXTCOMPOSER_END_DELETE", "оконечание удаления ресурсов в Text Composer"},
    {"ASSETCOMPOSER_END_DELETE", "окончание удаления ресурсов в Asset Composer"},
    {"UPDATEGRPH_RESOURCES", "обновить графические ресурсы"},
    {"DELETE_TEXT", "удалить текстовые ресурсы"},
    {"DELETE_RESOURCES", "удалить графические ресурсы"},
    {"IS_SERVER_UP", "поднялся ли сервере?"},
    {"SERVER_UP", "сервер поднялся"},
    {"UNDEFINED_COMMAND", "редактору пришла неизвестная комманда"},
    {"RECONNECT", "переподключится с новым ip"},
    {"IS_CONNECTED_SERVER", "проверяем подключились мы к серверу или нет"},
    {"UPDATETEXT_RESOURCES", "обновить текстовые ресурсы"},
    {"IMPORT_RESOURCE", "импортировать ресурсы"},
    {"RESOURCE_IMPORTED", "ресурсы импортированы"},
    {"PING", "пинг от вьювера"},
    {"PONG", "ответ от сервера на пинг от вьювера"},
    {"DEBUGGER", "информация пересылаемая между деббагером и вьювером передается этой командой."},
    {"REGISTER_FAILED", "регестрация проекта не удалась"},
    {"READ_MODE", "перевести редакторы в режим \"только для чтения\""},
    {"END_EXPORT", "окончание экспорта"},
    {"VIEWER_STARTED", "вьювер запущен"},
    {"VIEWER_STOPPED", "вьювер остановлен"},
    {"ASSETCOMPOSER_SAVE", "говорим Level Composer, что в Asset Composer идет сохранение"},
    {"UPDATE_ALWAYS_ONE_FLAG", "говорим Asset Composer, что анимацию с переданным id нужно упаковывать в один аталас"},
    {"UNSAVED_WORK", "узнаём, есть ли в редакторе несохранённая работа, или просим её сохранить"},
    {"FOLLOW_PROJECT", "Level Composer сохранил проект в другой папке, и редакторы переходят туда вместе с ним"},
};

constexpr int kFirstWideLine = 12;

} // namespace

QString commandsHelpText() {
    QString text;
    int number = 0;
    for (const auto& [word, description] : kCommands) {
        ++number;
        text += QString("%1.%2%3 - %4\n")
                    .arg(number, 4)
                    .arg(number < kFirstWideLine ? " " : "  ", word, localised(description));
    }
    return text;
}

} // namespace tessarine::hub
