// Gives targets that have only headers something to compile.
