<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Kept by hand: the Russian and the misspelt texts only. The context "*" holds for every class. -->
<TS version="2.1" language="en">
<context>
    <name>*</name>
    <message>
        <source>Set docwidgets to default position</source>
        <translation>Set dock widgets to default position</translation>
    </message>
    <message>
        <source>Create text records from selcted DIR.
If Dir contains img(.png,.jpg,.svg) 
 or don't contain subdir than it changes to TextRecord
 with dir name as it name.</source>
        <translation>Creates text records from the chosen folder and those in it.
One with pictures (.png, .jpg, .svg), or without folders, becomes a text record of its name.</translation>
    </message>
    <message>
        <source>Delete unused resources</source>
        <translation>Delete unused system texts</translation>
    </message>
    <message>
        <source>Delete all unused text resources.</source>
        <translation>The texts in system folders that the project does not use will be deleted. Your own texts stay.</translation>
    </message>
    <message>
        <source>Сontent</source>
        <translation>Content</translation>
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
        <source>No one language is chosen.</source>
        <translation>No language is chosen.</translation>
    </message>
    <message>
        <source>There are more then one text id : %1
in resource file %2</source>
        <translation>There is more than one text id: %1
in resource file %2</translation>
    </message>
    <message>
        <source>sting number %1 with text: %2
</source>
        <translation>line %1 with the text: %2
</translation>
    </message>
    <message>
        <source>Process Arabian</source>
        <translation>Process Arabic</translation>
    </message>
    <message>
        <source>Drop img here</source>
        <translation>Drop an image here</translation>
    </message>
    <message>
        <source>Select dir config file</source>
        <translation>Choose the configuration of the dictionaries</translation>
    </message>
    <message>
        <source>Dir config file (*.ini)</source>
        <translation>Configuration of the dictionaries (*.ini)</translation>
    </message>
    <message>
        <source>The directory with name %1 is already exist.</source>
        <translation>There is already a folder %1.</translation>
    </message>
    <message>
        <source>CSV file is broken with strings:
 %1</source>
        <translation>These lines of the CSV file are broken:
 %1</translation>
    </message>
    <message>
        <source>You are copying record in folder "untranslatable".
 you'll lose all languages except en</source>
        <translation>In the folder "Untranslatable" a record keeps only its English texts.</translation>
    </message>
    <message>
        <source>Show this query every time?(If not autosave will be called without confirmation!)</source>
        <translation>Show this query every time? If not, it saves without asking.</translation>
    </message>
    <message>
        <source>This project export is now in progress. You'd better not change its text base.
(I would not allow you anyway)</source>
        <translation>The project is being exported. Its texts cannot be changed until that is done.</translation>
    </message>
</context>
<context>
    <name>tessarine::texts::TImageAcceptDialog</name>
    <message>
        <source>Dialog</source>
        <translation>Choose image</translation>
    </message>
</context>
<context>
    <name>tessarine::texts::ImportTextRecordsFromDir</name>
    <message>
        <source>Dialog</source>
        <translation>Create text records from folder</translation>
    </message>
</context>
</TS>
