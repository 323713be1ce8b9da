#include "common/files/LinkGuard.h"
#include "tools/trivia/ImportCommand.h"

#include <cstdlib>
#include <iostream>

int main(int argc, char** argv) {
    // The working folder is a project, which may be a stranger's.
    tessarine::confineLinks(".");
    const char* quizFile = argc > 1 ? argv[1] : "TriviaImport.json";
    return tessarine::trivia::importQuizFile(quizFile, ".", std::cout) ? EXIT_SUCCESS : EXIT_FAILURE;
}
