<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Kept by hand: the Russian and the misspelt texts only. The context "*" holds for every class. -->
<TS version="2.1" language="en">
<context>
    <name>*</name>
    <message>
        <source>получить порт под проект</source>
        <translation>get the port of a project</translation>
    </message>
    <message>
        <source>зарегестрировать редактор под проект</source>
        <translation>register an editor for a project</translation>
    </message>
    <message>
        <source>запустить редактор</source>
        <translation>start an editor</translation>
    </message>
    <message>
        <source>остановить редактор</source>
        <translation>stop an editor</translation>
    </message>
    <message>
        <source>вывести сообщение об ошибке</source>
        <translation>show an error message</translation>
    </message>
    <message>
        <source>сделать окно редактора активным</source>
        <translation>bring an editor's window to the front</translation>
    </message>
    <message>
        <source>проверить используются ли ресурсы в проекте</source>
        <translation>check whether the project uses these resources</translation>
    </message>
    <message>
        <source>проверить используются ли тексты в проекте</source>
        <translation>check whether the project uses these texts</translation>
    </message>
    <message>
        <source>Text Composer запущен</source>
        <translation>Text Composer has started</translation>
    </message>
    <message>
        <source>Asset Composer запущен</source>
        <translation>Asset Composer has started</translation>
    </message>
    <message>
        <source>Text Composer остановлен</source>
        <translation>Text Composer has stopped</translation>
    </message>
    <message>
        <source>Asset Composer остановлен</source>
        <translation>Asset Composer has stopped</translation>
    </message>
    <message>
        <source>Level Composer остановлен</source>
        <translation>Level Composer has stopped</translation>
    </message>
    <message>
        <source>оконечание удаления ресурсов в Text Composer</source>
        <translation>Text Composer has deleted the resources</translation>
    </message>
    <message>
        <source>окончание удаления ресурсов в Asset Composer</source>
        <translation>Asset Composer has deleted the resources</translation>
    </message>
    <message>
        <source>обновить графические ресурсы</source>
        <translation>read the graphic resources anew</translation>
    </message>
    <message>
        <source>удалить текстовые ресурсы</source>
        <translation>delete text resources</translation>
    </message>
    <message>
        <source>удалить графические ресурсы</source>
        <translation>delete graphic resources</translation>
    </message>
    <message>
        <source>поднялся ли сервере?</source>
        <translation>is the server up?</translation>
    </message>
    <message>
        <source>сервер поднялся</source>
        <translation>the server is up</translation>
    </message>
    <message>
        <source>редактору пришла неизвестная комманда</source>
        <translation>an editor got a command that it does not know</translation>
    </message>
    <message>
        <source>переподключится с новым ip</source>
        <translation>connect again, with a new IP address</translation>
    </message>
    <message>
        <source>проверяем подключились мы к серверу или нет</source>
        <translation>check whether this program is connected to the server</translation>
    </message>
    <message>
        <source>обновить текстовые ресурсы</source>
        <translation>read the text resources anew</translation>
    </message>
    <message>
        <source>импортировать ресурсы</source>
        <translation>import resources</translation>
    </message>
    <message>
        <source>ресурсы импортированы</source>
        <translation>the resources are imported</translation>
    </message>
    <message>
        <source>пинг от вьювера</source>
        <translation>ping from the Viewer</translation>
    </message>
    <message>
        <source>ответ от сервера на пинг от вьювера</source>
        <translation>the server's answer to the Viewer's ping</translation>
    </message>
    <message>
        <source>информация пересылаемая между деббагером и вьювером передается этой командой.</source>
        <translation>carries what the debugger and the Viewer tell each other</translation>
    </message>
    <message>
        <source>регестрация проекта не удалась</source>
        <translation>the project could not be registered</translation>
    </message>
    <message>
        <source>перевести редакторы в режим "только для чтения"</source>
        <translation>make the editors read-only</translation>
    </message>
    <message>
        <source>окончание экспорта</source>
        <translation>the export has ended</translation>
    </message>
    <message>
        <source>вьювер запущен</source>
        <translation>the Viewer has started</translation>
    </message>
    <message>
        <source>вьювер остановлен</source>
        <translation>the Viewer has stopped</translation>
    </message>
    <message>
        <source>говорим Level Composer, что в Asset Composer идет сохранение</source>
        <translation>tells Level Composer that Asset Composer is saving</translation>
    </message>
    <message>
        <source>говорим Asset Composer, что анимацию с переданным id нужно упаковывать в один аталас</source>
        <translation>tells Asset Composer to pack the animation with this id into one atlas</translation>
    </message>
    <message>
        <source>узнаём, есть ли в редакторе несохранённая работа, или просим её сохранить</source>
        <translation>asks whether an editor has unsaved work, or tells it to save that</translation>
    </message>
    <message>
        <source>Level Composer сохранил проект в другой папке, и редакторы переходят туда вместе с ним</source>
        <translation>Level Composer has saved the project into another folder, and the editors go there with it</translation>
    </message>
</context>
</TS>
