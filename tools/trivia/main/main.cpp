#include "tools/trivia/ImportCommand.h"

#include <cstdlib>
#include <iostream>

int main(int argc, char** argv) {
    const char* quizFile = argc > 1 ? argv[1] : "TriviaImport.json";
    return tessarine::trivia::importQuizFile(quizFile, ".", std::cout) ? EXIT_SUCCESS : EXIT_FAILURE;
}
