<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Kept by hand: the Russian and the misspelt texts only. The context "*" holds for every class. -->
<TS version="2.1" language="en">
<context>
    <name>*</name>
    <message>
        <source>toggleGrid</source>
        <translation>Show grid</translation>
    </message>
    <message>
        <source>toggleMovingSceneByMouse</source>
        <translation>Move scenes by mouse</translation>
    </message>
    <message>
        <source>open/hide comment</source>
        <translation>Show / hide comment</translation>
    </message>
    <message>
        <source>Размер памяти занимаемой текстурами</source>
        <translation>Texture memory</translation>
    </message>
    <message>
        <source>Размер памяти занимаемой текстурами, с учетом степени 2</source>
        <translation>Texture memory, rounded up to powers of 2</translation>
    </message>
    <message>
        <source>Общие свойства обьекта</source>
        <translation>General properties of the object</translation>
    </message>
    <message>
        <source>Зависимости объекта</source>
        <translation>Object's dependencies</translation>
    </message>
    <message>
        <source>Объект зависит от</source>
        <translation>Referred to by</translation>
    </message>
    <message>
        <source>Граф</source>
        <translation>Graph</translation>
    </message>
    <message>
        <source>Поиск</source>
        <translation>Search</translation>
    </message>
    <message>
        <source>Объекты</source>
        <translation>Objects</translation>
    </message>
    <message>
        <source>Ресурсы</source>
        <translation>Resources</translation>
    </message>
    <message>
        <source>Тексты</source>
        <translation>Texts</translation>
    </message>
    <message>
        <source>Глубина поиска</source>
        <translation>Search depth</translation>
    </message>
    <message>
        <source>Что искать:</source>
        <translation>Look for:</translation>
    </message>
    <message>
        <source>откл</source>
        <translation>off</translation>
    </message>
    <message>
        <source>вкл</source>
        <translation>on</translation>
    </message>
    <message>
        <source>Check and update img masks befor export</source>
        <translation>Check and update img masks before export</translation>
    </message>
    <message>
        <source>Run Asset Composer in read mode to check atlasses</source>
        <translation>Run Asset Composer in read mode to check atlases</translation>
    </message>
    <message>
        <source>We didn't check if there are changes in resources ,
because it would take as much time as "incremental export",
thus press "OK" button only if you shure that resources
are the same as in previous export, if you are not shure
you should just do incremental export
Resources for export would be copied from previous export: 
 </source>
        <translation>Changes in the resources have not been looked for,
since that would take as long as an incremental export.
Press OK only if you are sure that there are none since the
previous export. If you are not, do an incremental export.
The resources will be copied from the previous export:
 </translation>
    </message>
    <message>
        <source>1 - File opertions</source>
        <translation>1 - File operations</translation>
    </message>
    <message>
        <source>2 - State Mchine Objects</source>
        <translation>2 - State Machine Objects</translation>
    </message>
    <message>
        <source>Маркер выбранного объекта</source>
        <translation>Marker of the selected object</translation>
    </message>
    <message>
        <source>Толщина направляющих:</source>
        <translation>Width of guides:</translation>
    </message>
    <message>
        <source>Радиус захвата при выравнивании:</source>
        <translation>Snap radius when aligning:</translation>
    </message>
    <message>
        <source>Спрашивать о сохранении при выравнивании</source>
        <translation>Ask to save when aligning</translation>
    </message>
    <message>
        <source>Автоматически сохранять перед  выравниванием</source>
        <translation>Save automatically before aligning</translation>
    </message>
    <message>
        <source>Линейки и направляющие</source>
        <translation>Rulers and guides</translation>
    </message>
    <message>
        <source>Secelt color</source>
        <translation>Select color</translation>
    </message>
    <message>
        <source>Добавить реакцию</source>
        <translation>Add reaction</translation>
    </message>
    <message>
        <source>Добавить действие</source>
        <translation>Add action</translation>
    </message>
    <message>
        <source>Удалить реакцию</source>
        <translation>Delete reaction</translation>
    </message>
    <message>
        <source>Удалить действие</source>
        <translation>Delete action</translation>
    </message>
    <message>
        <source>object with this name is already exist</source>
        <translation>An object with this name already exists</translation>
    </message>
    <message>
        <source>group name had to be integer that is greater than 0</source>
        <translation>A group's name must be a whole number greater than 0</translation>
    </message>
    <message>
        <source>addFolder</source>
        <translation>Add folder</translation>
    </message>
    <message>
        <source>Project not registred on server</source>
        <translation>Project not registered on server</translation>
    </message>
    <message>
        <source>Файл options.xml будет удалён безвозвратно!</source>
        <translation>The file options.xml will be deleted for good!</translation>
    </message>
    <message>
        <source>Продолжить?</source>
        <translation>Continue?</translation>
    </message>
    <message>
        <source>Set docwidgets to default position</source>
        <translation>Set dock widgets to default position</translation>
    </message>
    <message>
        <source>Удалить все направляющие</source>
        <translation>Delete all guides</translation>
    </message>
    <message>
        <source>Exit grapth mode.</source>
        <translation>Exit graph mode.</translation>
    </message>
    <message>
        <source>Добавить направляющие</source>
        <translation>Add guides</translation>
    </message>
    <message>
        <source>Переместить к пивотной направляющей</source>
        <translation>Move to a pivot guide</translation>
    </message>
    <message>
        <source>Привязать к левой пивотной направляющей</source>
        <translation>Snap to the left pivot guide</translation>
    </message>
    <message>
        <source>Привязать к правой пивотной направляющей</source>
        <translation>Snap to the right pivot guide</translation>
    </message>
    <message>
        <source>Привязать к верхней пивотной направляющей</source>
        <translation>Snap to the upper pivot guide</translation>
    </message>
    <message>
        <source>Привязать к нижней пивотной направляющей</source>
        <translation>Snap to the lower pivot guide</translation>
    </message>
    <message>
        <source>Переместить к геометрической направляющей</source>
        <translation>Move to a geometric guide</translation>
    </message>
    <message>
        <source>Привязать к центром к ближайшей вертикальной направляющей</source>
        <translation>Snap the centre to the nearest vertical guide</translation>
    </message>
    <message>
        <source>Привязать к левой геометрический направляющей</source>
        <translation>Snap to the left geometric guide</translation>
    </message>
    <message>
        <source>Привязать к правой геометрический направляющей</source>
        <translation>Snap to the right geometric guide</translation>
    </message>
    <message>
        <source>Привязать к центром к ближайшей горизонтальной направляющей</source>
        <translation>Snap the centre to the nearest horizontal guide</translation>
    </message>
    <message>
        <source>Привязать к верхней геометрический направляющей</source>
        <translation>Snap to the upper geometric guide</translation>
    </message>
    <message>
        <source>Привязать к нижней геометрический направляющей</source>
        <translation>Snap to the lower geometric guide</translation>
    </message>
    <message>
        <source>Направляющие к пивоту</source>
        <translation>Guides at the pivot</translation>
    </message>
    <message>
        <source>Направляющие к геометрическому центру</source>
        <translation>Guides at the geometric centre</translation>
    </message>
    <message>
        <source>Направляющие к сторонам</source>
        <translation>Guides at the sides</translation>
    </message>
    <message>
        <source>Направляющая к левой стороне</source>
        <translation>Guide at the left side</translation>
    </message>
    <message>
        <source>Направляющая к правой стороне</source>
        <translation>Guide at the right side</translation>
    </message>
    <message>
        <source>Направляющая к верхней стороне</source>
        <translation>Guide at the top</translation>
    </message>
    <message>
        <source>Направляющая к нижней стороне</source>
        <translation>Guide at the bottom</translation>
    </message>
    <message>
        <source>Удалять направляющие вокруг объекта</source>
        <translation>Delete the guides around the object</translation>
    </message>
    <message>
        <source>Отменяет последнее действие</source>
        <translation>Undoes the last action</translation>
    </message>
    <message>
        <source>Повторяет последнее отмененное действие</source>
        <translation>Redoes the last undone action</translation>
    </message>
    <message>
        <source>There are unworked changes made by other users.</source>
        <translation>There are unprocessed changes made by other users.</translation>
    </message>
    <message>
        <source>Unclose spline</source>
        <translation>Open spline</translation>
    </message>
    <message>
        <source>There is more then one object with name = %1 
 please change name of your object. 

 File *.lua that contains this name won't be includet in sripts.lua</source>
        <translation>There is more than one object with name = %1 
 please change name of your object. 

 File *.lua that contains this name won't be included in scripts.lua</translation>
    </message>
    <message>
        <source>Object with name = %1 was not found. 

 File *.lua that contains this name won't be includet in sripts.lua</source>
        <translation>Object with name = %1 was not found. 

 File *.lua that contains this name won't be included in scripts.lua</translation>
    </message>
    <message>
        <source>Porject contains corrupt objects so it can't be saved.
Delete this objects to save or close project.
Corrupt objects list:
</source>
        <translation>Project contains corrupt objects so it can't be saved.
Delete these objects to save or close project.
Corrupt objects list:
</translation>
    </message>
    <message>
        <source>Не платившие, продолжающие играть</source>
        <translation>Never paid, still playing</translation>
    </message>
    <message>
        <source>Платившие, но переставшие платить, продолжающие играть</source>
        <translation>Stopped paying, still playing</translation>
    </message>
    <message>
        <source>Платившие, покинувшие игру</source>
        <translation>Paid, left the game</translation>
    </message>
    <message>
        <source>Не платившие, покинувшие игру</source>
        <translation>Never paid, left the game</translation>
    </message>
    <message>
        <source>Платящие, играющие</source>
        <translation>Paying and playing</translation>
    </message>
    <message>
        <source>Сломавшие игру</source>
        <translation>Cheating</translation>
    </message>
    <message>
        <source>тип</source>
        <translation>type</translation>
    </message>
    <message>
        <source>Тип объекта сцены</source>
        <translation>The type of the scene object</translation>
    </message>
    <message>
        <source>имя</source>
        <translation>name</translation>
    </message>
    <message>
        <source>Имя объекта в дереве проекта. Может быть произвольным.</source>
        <translation>The object's name in the project tree. It can be anything.</translation>
    </message>
    <message>
        <source>У вас определена переменная окружения
 QT_PLUGIN_PATH = %1.
 Для корректной работы пожалуйста удалите её.</source>
        <translation>The environment variable
 QT_PLUGIN_PATH = %1
is set. Please remove it, or the program may not work properly.</translation>
    </message>
    <message>
        <source>Find object dependences</source>
        <translation>Find object dependencies</translation>
    </message>
    <message>
        <source>Object dependence finder</source>
        <translation>Object dependencies</translation>
    </message>
    <message>
        <source>Modify vertexes</source>
        <translation>Modify vertices</translation>
    </message>
    <message>
        <source>Analyzer</source>
        <translation>Analyser</translation>
    </message>
    <message>
        <source>Analyze State Machines</source>
        <translation>Analyse state machines</translation>
    </message>
    <message>
        <source>Analyze Objects</source>
        <translation>Analyse objects</translation>
    </message>
    <message>
        <source>Analyze Screens imgs</source>
        <translation>Analyse pictures of screens</translation>
    </message>
    <message>
        <source>Analyze Shared resources</source>
        <translation>Analyse shared resources</translation>
    </message>
    <message>
        <source>Resources Analyser</source>
        <translation>Analyser</translation>
    </message>
    <message>
        <source>No one device orientation profile is selected.</source>
        <translation>No device orientation profile is selected.</translation>
    </message>
    <message>
        <source>Select layout(s) for delete.</source>
        <translation>Select the layouts to delete.</translation>
    </message>
    <message>
        <source>Duplication resource reference IDs</source>
        <translation>Duplicate resource reference IDs</translation>
    </message>
    <message>
        <source>MessageDialog</source>
        <translation>Message</translation>
    </message>
    <message>
        <source>No one application store is selected.</source>
        <translation>No application store is selected.</translation>
    </message>
    <message>
        <source>No one type of distributions is selected.</source>
        <translation>No way of distribution is selected.</translation>
    </message>
    <message>
        <source>Project name is missed.</source>
        <translation>The project has no name.</translation>
    </message>
    <message>
        <source>Project base is missed.</source>
        <translation>The project has no resource base.</translation>
    </message>
    <message>
        <source>Project parent folder is missed.</source>
        <translation>The project has no parent folder.</translation>
    </message>
    <message>
        <source>Project folder creation is failed.</source>
        <translation>The project folder cannot be created.</translation>
    </message>
    <message>
        <source>Other user exports this project.</source>
        <translation>Another user is exporting this project.</translation>
    </message>
    <message>
        <source>Link for download is missed for package %1.</source>
        <translation>Package %1 has no download link.</translation>
    </message>
    <message>
        <source>Node for crossroad is missed.</source>
        <translation>The crossroad has no node.</translation>
    </message>
    <message>
        <source>List of nodes for crossroad is missed.</source>
        <translation>The crossroad has no list of nodes.</translation>
    </message>
    <message>
        <source>Object you want to create already exist.
 You can have only single instance of this object.
 Ids of existing object is </source>
        <translation>A project can have only one object of this type.
The id of the present one is </translation>
    </message>
    <message>
        <source>Viewer cannot be running!</source>
        <translation>The Viewer cannot be started.</translation>
    </message>
    <message>
        <source>Script cannot be running!</source>
        <translation>The script cannot be started.</translation>
    </message>
    <message>
        <source>Asset Composer cannot be running!</source>
        <translation>AssetComposer cannot be started.</translation>
    </message>
    <message>
        <source>Text Composer cannot be running!</source>
        <translation>TextComposer cannot be started.</translation>
    </message>
    <message>
        <source>Please wait, the project is exporting...</source>
        <translation>Please wait, the project is being exported...</translation>
    </message>
    <message>
        <source>Please wait, font ids are replacing...</source>
        <translation>Please wait, the font ids are being replaced...</translation>
    </message>
    <message>
        <source>Delete unneded atlasses</source>
        <translation>Delete unneeded atlases</translation>
    </message>
    <message>
        <source>create texture atlasses</source>
        <translation>create texture atlases</translation>
    </message>
    <message>
        <source>create texture atlasses packs</source>
        <translation>create texture atlases of packs</translation>
    </message>
    <message>
        <source>A problem occured when converting from ogg to mp3</source>
        <translation>A sound could not be converted from OGG to MP3</translation>
    </message>
</context>
<context>
    <name>tessarine::level::ImportHiddenDialog</name>
    <message>
        <source>Dialog</source>
        <translation>Import hidden-object scenes</translation>
    </message>
</context>
<context>
    <name>tessarine::level::ImportResourceDialog</name>
    <message>
        <source>Dialog</source>
        <translation>Import resources</translation>
    </message>
</context>
<context>
    <name>tessarine::level::ObjectEffectImportWizard</name>
    <message>
        <source>New project</source>
        <translation>Import effect</translation>
    </message>
</context>
<context>
    <name>tessarine::level::ResourceSaveOngoingDialog</name>
    <message>
        <source>Dialog</source>
        <translation>Please wait</translation>
    </message>
</context>
<context>
    <name>tessarine::level::StartViewerWithDiffTime</name>
    <message>
        <source>Dialog</source>
        <translation>Start Viewer</translation>
    </message>
</context>
</TS>
