<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Kept by hand: the Russian and the misspelt texts only. The context "*" holds for every class. -->
<TS version="2.1" language="en">
<context>
    <name>*</name>
    <message>
        <source>Заменить изображение...</source>
        <translation>Replace image...</translation>
    </message>
    <message>
        <source>заменить изображение</source>
        <translation>Replace the image</translation>
    </message>
    <message>
        <source>Добавить в список в прямом порядке</source>
        <translation>Add to the list in order</translation>
    </message>
    <message>
        <source>добавить в список в прямом порядке</source>
        <translation>Add to the list in order</translation>
    </message>
    <message>
        <source>Добавить в список в обратном порядке</source>
        <translation>Add to the list in reverse order</translation>
    </message>
    <message>
        <source>добавить в список в обратном порядке</source>
        <translation>Add to the list in reverse order</translation>
    </message>
    <message>
        <source>Удалить выделенные фреймы из списка</source>
        <translation>Remove the selected frames from the list</translation>
    </message>
    <message>
        <source>удалить выделенные фреймы из списка</source>
        <translation>Remove the selected frames from the list</translation>
    </message>
    <message>
        <source>Добавить файлы в анимацию</source>
        <translation>Add files to the animation</translation>
    </message>
    <message>
        <source>добавить файлы в анимацию</source>
        <translation>Add files to the animation</translation>
    </message>
    <message>
        <source>Заменить выделенный файл</source>
        <translation>Replace the selected file</translation>
    </message>
    <message>
        <source>заменить выделенный файл</source>
        <translation>Replace the selected file</translation>
    </message>
    <message>
        <source>Удалить выделенные файлы</source>
        <translation>Delete the selected files</translation>
    </message>
    <message>
        <source>удалить выделенные файлы</source>
        <translation>Delete the selected files</translation>
    </message>
    <message>
        <source>Обрезать images компактнее в старом проекте</source>
        <translation>Crop an old project's images tighter</translation>
    </message>
    <message>
        <source>обрезать images компактнее в старом проекте</source>
        <translation>Crop an old project's images tighter</translation>
    </message>
    <message>
        <source>Export Atlasses</source>
        <translation>Export Atlases</translation>
    </message>
    <message>
        <source>Выберите директорию с изображениями</source>
        <translation>Choose the folder with the images</translation>
    </message>
    <message>
        <source>Замена изображений</source>
        <translation>Replacing images</translation>
    </message>
    <message>
        <source>Выберите файл проекта (*.resproj)</source>
        <translation>Choose the project file (*.resproj)</translation>
    </message>
    <message>
        <source>В базе ресурсов отсутсвуют шрифты с id %1 ,
 если их не добавить это вызовет показ предупреждения
 о отсутсвии шрифтов в Level Composer при добавлении
 объектов использующих шрифт!
Объекты с id 1:
button,table,checkbox,edit,barchart.
 Объекты с id 0:
text,wheelOfFortune,tapthenew,words,solitaire.</source>
        <translation>The resource base has no fonts with id %1.
Unless you add them, Level Composer will warn about missing fonts
when you add objects that use one.

Objects that use id 1: button, table, checkbox, edit, barchart.
Objects that use id 0: text, wheelOfFortune, tapthenew, words, solitaire.</translation>
    </message>
    <message>
        <source> и </source>
        <translation> and </translation>
    </message>
    <message>
        <source>Показывать это окно каждый раз?</source>
        <translation>Show this window every time</translation>
    </message>
    <message>
        <source>Latyn symbols info</source>
        <translation>Latin symbols info</translation>
    </message>
    <message>
        <source>Элемент с именем файла "%1" не найден!</source>
        <translation>No item has the file name "%1".</translation>
    </message>
    <message>
        <source>Элемент с идентификатором "%1" не найден!</source>
        <translation>No item has the id "%1".</translation>
    </message>
    <message>
        <source>Элемент с именем "%1" не найден!</source>
        <translation>No item has the name "%1".</translation>
    </message>
    <message>
        <source>В начале имени</source>
        <translation>At the start of the name</translation>
    </message>
    <message>
        <source>Имя содержит текст</source>
        <translation>Anywhere in the name</translation>
    </message>
    <message>
        <source>В конце имени</source>
        <translation>At the end of the name</translation>
    </message>
    <message>
        <source>Текст целиком</source>
        <translation>The whole name</translation>
    </message>
    <message>
        <source>Найти:</source>
        <translation>Find:</translation>
    </message>
    <message>
        <source>Искать текст...</source>
        <translation>Look for the text</translation>
    </message>
    <message>
        <source>Обзор...</source>
        <translation>Browse...</translation>
    </message>
    <message>
        <source>Создание новой базы ресурсов или по папке</source>
        <translation>New resource base, empty or from a folder</translation>
    </message>
    <message>
        <source>Папка проекта(должна быть пустой)</source>
        <translation>Project folder (must be empty)</translation>
    </message>
    <message>
        <source>Выберите директорию для создания в ней проекта</source>
        <translation>Choose the folder to create the project in</translation>
    </message>
    <message>
        <source>Папка проекта должна быть пустой</source>
        <translation>The project folder must be empty</translation>
    </message>
    <message>
        <source>Имя базы ресурсов</source>
        <translation>Name of the resource base</translation>
    </message>
    <message>
        <source>Папка с изображениями которые будут импортированы в проект(jpeg,jpg,png)</source>
        <translation>Folder of images to import into the project (jpeg, jpg, png)</translation>
    </message>
    <message>
        <source>это поле должно быть заполнено только в том случае, если мы создаем проект по папке с изображениями. Если мы хотим создать новый проект, то оставляем это поле пустым.</source>
        <translation>Fill this in only to make the project from a folder of images. For an empty project leave it empty.</translation>
    </message>
    <message>
        <source>Не выбрана папка для нового проекта.</source>
        <translation>No folder is chosen for the new project.</translation>
    </message>
    <message>
        <source>Папка для нового проекта не существует.</source>
        <translation>The folder for the new project does not exist.</translation>
    </message>
    <message>
        <source>Папка для нового проекта не пустая.</source>
        <translation>The folder for the new project is not empty.</translation>
    </message>
    <message>
        <source>Не указано имя базы ресурсов.</source>
        <translation>The resource base has no name.</translation>
    </message>
    <message>
        <source>Имя базы ресурсов не может заканчиваться точкой, содержать / \ : * ? " &lt; &gt; | или быть именем устройства, например CON.</source>
        <translation>The name of the resource base cannot end in a dot, contain / \ : * ? " &lt; &gt; | or be that of a device, such as CON.</translation>
    </message>
    <message>
        <source>Папка с графическими ресурсами не существует.</source>
        <translation>The folder of images does not exist.</translation>
    </message>
    <message>
        <source>Добавить файл конфигурации</source>
        <translation>Add a configuration file</translation>
    </message>
    <message>
        <source>файл настроек</source>
        <translation>Configuration file</translation>
    </message>
    <message>
        <source>файл настроек не выбран.</source>
        <translation>No configuration file is chosen.</translation>
    </message>
    <message>
        <source>файл настроек не существует.</source>
        <translation>The configuration file does not exist.</translation>
    </message>
    <message>
        <source>графический ресурс</source>
        <translation>Image file</translation>
    </message>
    <message>
        <source>Создание базы ресурсов</source>
        <translation>Add particle effect</translation>
    </message>
    <message>
        <source>файл с графическими ресурсами не существует.</source>
        <translation>The image file does not exist.</translation>
    </message>
    <message>
        <source>Horisontal:</source>
        <translation>Horizontal pivot:</translation>
    </message>
    <message>
        <source>Warrning</source>
        <translation>Warning</translation>
    </message>
    <message>
        <source>Project not registred on server</source>
        <translation>Project not registered on server</translation>
    </message>
    <message>
        <source>Ошибка</source>
        <translation>Error</translation>
    </message>
    <message>
        <source>База с таким именем уже существует!</source>
        <translation>A base with this name already exists!</translation>
    </message>
    <message>
        <source>Возможно база открыта другим пользователем или
другим экземпляром Asset Composer. Если Вы
 откроете проект то возможно произойдет повреждение
 или потеря данных! Рекомендуется закрыть все
 использующие данный проект Asset Composer и
 убедится что никто из пользователей не работает
 с этим проектом.
 Работа с данной базой ресурсов заблокирована.</source>
        <translation>The base may be open for another user or in another Asset Composer.
Opening the project now could damage or lose data.
Close every Asset Composer that uses it, and make sure that nobody is working on it.
This resource base is locked.</translation>
    </message>
    <message>
        <source>В данный момент кто-то экспортирует проект и вам не следует редактировать базу, пока это не закончится</source>
        <translation>Somebody is exporting the project. Do not edit the base until that is over.</translation>
    </message>
    <message>
        <source>Предупреждение</source>
        <translation>Warning</translation>
    </message>
    <message>
        <source>Упс!</source>
        <translation>Oops!</translation>
    </message>
    <message>
        <source>Добавление файлов</source>
        <translation>Adding files</translation>
    </message>
    <message>
        <source>Файл уже добавлен в проект!
Заменить его, пропустить и продолжить или прервать добавление файлов?
</source>
        <translation>The file is already in the project!
Yes replaces it, Ignore skips it, and Cancel stops adding files.
</translation>
    </message>
    <message>
        <source>Файл(ы) уже добавлены в проект! Вы пытаетесь добавить файл(ы) из папок проекта...</source>
        <translation>These files lie in the project&apos;s own folders. Copy them to another place, and add them from there.</translation>
    </message>
    <message>
        <source>Импортируем изображения, пожалуйста подождите...</source>
        <translation>Importing images, please wait...</translation>
    </message>
    <message>
        <source>Анимация с таким именем папки в текущей папке уже есть!
Добавить под другим именем или отменить добавление?</source>
        <translation>This folder already has an animation with that folder name!
Add it under another name?</translation>
    </message>
    <message>
        <source>Файл уже добавлен в проект!</source>
        <translation>The file is already in the project: </translation>
    </message>
    <message>
        <source>Замена файла</source>
        <translation>Replacing a file</translation>
    </message>
    <message>
        <source>Только один файл должен быть выбран</source>
        <translation>Select exactly one file</translation>
    </message>
    <message>
        <source>Удаляемый ресурс возможно используется в проектах.
Вы уверены что хотите удалить его?</source>
        <translation>The resource may be used in projects.
Are you sure that you want to delete it?</translation>
    </message>
    <message>
        <source>Wrong vertix number</source>
        <translation>Wrong vertex number</translation>
    </message>
    <message>
        <source>Vertix number more than 4</source>
        <translation>Vertex number more than 4</translation>
    </message>
    <message>
        <source>Font with id:%1 already exist! 
 Existing font objID: %2</source>
        <translation>Font with id:%1 already exists! 
 Existing font objID: %2</translation>
    </message>
    <message>
        <source>Внимание!</source>
        <translation>Warning!</translation>
    </message>
    <message>
        <source>Все внесенные изменения будут отменены. Продолжить?</source>
        <translation>What has not been applied yet will be discarded. Continue?</translation>
    </message>
    <message>
        <source>Подложка: </source>
        <translation>Underlay: </translation>
    </message>
    <message>
        <source>Анимация</source>
        <translation>Animation</translation>
    </message>
    <message>
        <source>Loacale already exist!</source>
        <translation>Locale already exists!</translation>
    </message>
    <message>
        <source>Loacale %1 already exist!</source>
        <translation>Locale %1 already exists!</translation>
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
        <source>Resources Analyser</source>
        <translation>Analyser</translation>
    </message>
    <message>
        <source>Koef Locale</source>
        <translation>Factor of the locale</translation>
    </message>
    <message>
        <source>Koef list:</source>
        <translation>Factors:</translation>
    </message>
    <message>
        <source>Locale exist</source>
        <translation>The locale exists</translation>
    </message>
    <message>
        <source>Vertical:</source>
        <translation>Vertical pivot:</translation>
    </message>
    <message>
        <source>Save container's "Dynamic" setting for imgs in this container(recommended).</source>
        <translation>Save a container's "Dynamic" setting for its images too (recommended)</translation>
    </message>
    <message>
        <source>Alpha BG color :</source>
        <translation>Background color:</translation>
    </message>
    <message>
        <source>EnableAlpha Cropping on Start</source>
        <translation>Cut off transparent margins</translation>
    </message>
    <message>
        <source>update Fids for 3D Models</source>
        <translation>Update fids for 3D models</translation>
    </message>
    <message>
        <source>This action will take a time.</source>
        <translation>This will take some time.</translation>
    </message>
    <message>
        <source>All imgs in "%1" would turn %2.</source>
        <translation>All images in "%1" will become %2.</translation>
    </message>
    <message>
        <source>Resources that doesn't exist</source>
        <translation>Resources that do not exist</translation>
    </message>
    <message>
        <source>You are switching to limited edit mode(can't add or delete'),
 to switch it off press the button again. </source>
        <translation>In this limited mode nothing can be added or deleted.
Press the button again to leave it.</translation>
    </message>
    <message>
        <source>There is error adding image</source>
        <translation>The image could not be added</translation>
    </message>
    <message>
        <source>This action will update image and
set all parameters for this image to default.
If borders for project not set as 0
image borders will be added</source>
        <translation>The image is read anew, and its parameters are set back.
If the project has a border size, the image gets that border.</translation>
    </message>
    <message>
        <source>
are different from animation size,so you must check pivot points of this imgs!</source>
        <translation>
are different from that of the animation, so please check the pivots of these images!</translation>
    </message>
    <message>
        <source>
are different from animation size,so you must check pivot point of this img!</source>
        <translation>
is different from that of the animation, so please check the pivot of this image!</translation>
    </message>
    <message>
        <source>Size of the imgs:
</source>
        <translation>The sizes of the images
</translation>
    </message>
    <message>
        <source>Size of the img:
</source>
        <translation>The size of the image
</translation>
    </message>
    <message>
        <source>Resources that not added to project would be deleted.
It can break your project.
Please save your project beforehand.
Files: %1</source>
        <translation>Files that were not added to the project will be deleted.
That can break your project.
Please save it beforehand.
Files: %1</translation>
    </message>
    <message>
        <source>pack in one Texture(particles)</source>
        <translation>One texture (particles)</translation>
    </message>
</context>
<context>
    <name>tessarine::assets::CustomImgParamsDialog</name>
    <message>
        <source>Dialog</source>
        <translation>Parameters of new images</translation>
    </message>
</context>
</TS>
