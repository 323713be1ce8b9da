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
        <translation>Create text records from selected DIR.
If Dir contains img(.png,.jpg,.svg) 
 or doesn't contain a subdir then it changes to TextRecord
 with dir name as its name.</translation>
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
