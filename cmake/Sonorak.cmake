# What every folder's CMakeLists.txt is written with.

add_library(sonorak_options INTERFACE)
target_include_directories(sonorak_options INTERFACE ${PROJECT_SOURCE_DIR} ${PROJECT_BINARY_DIR}/generated)
target_compile_options(sonorak_options INTERFACE
  -Wall -Wextra -Wnon-virtual-dtor -Wno-unused-parameter
  -fno-semantic-interposition) # a library calls its own exported functions directly
if(SONORAK_SANITIZE)
  # Template classes live in several libraries at once, which the vptr check takes for an error.
  set(flags -fsanitize=${SONORAK_SANITIZE} -fno-sanitize=vptr -fno-sanitize-recover=all -fno-omit-frame-pointer)
  target_compile_options(sonorak_options INTERFACE ${flags})
  target_link_options(sonorak_options INTERFACE ${flags})
endif()

# sonorak_library(sonorak_name FOLDER folder [QT] SOURCES file... [LINK target...])
# A shared library, with QT one whose classes have signals and slots. Its export macro is the target's name in
# capitals with _EXPORT, from "<folder>/export.h".
function(sonorak_library target)
  cmake_parse_arguments(ARG "QT" "FOLDER" "SOURCES;LINK" ${ARGN})
  add_library(${target} SHARED ${ARG_SOURCES})
  set_target_properties(${target} PROPERTIES AUTOMOC ${ARG_QT})
  target_link_libraries(${target} PUBLIC sonorak_options Threads::Threads ${ARG_LINK})
  include(GenerateExportHeader)
  string(TOUPPER ${target} macro)
  generate_export_header(${target} EXPORT_MACRO_NAME ${macro}_EXPORT
    EXPORT_FILE_NAME ${PROJECT_BINARY_DIR}/generated/${ARG_FOLDER}/export.h)
endfunction()

# sonorak_tests(name [QT] [SHARDS number] SOURCES file... [LINK target...] [ENVIRONMENT NAME=value...])
# One test program with Google Test, run as one test of CTest; a long one in several shards, side by side and
# before the others. With QT it runs inside a QApplication. Each has settings of its own, and its port managers
# listen on nothing unless it says otherwise.
function(sonorak_tests name)
  if(NOT SONORAK_TESTS)
    return()
  endif()
  cmake_parse_arguments(ARG "QT" "SHARDS" "SOURCES;LINK;ENVIRONMENT" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  set_target_properties(${name} PROPERTIES AUTOMOC ${ARG_QT})
  if(ARG_QT)
    target_sources(${name} PRIVATE ${PROJECT_SOURCE_DIR}/cmake/qttestmain.cpp)
    target_link_libraries(${name} PRIVATE Qt6::Widgets Qt6::Test)
  else()
    target_link_libraries(${name} PRIVATE GTest::gtest_main)
  endif()
  target_link_libraries(${name} PRIVATE sonorak_options GTest::gmock GTest::gtest ${ARG_LINK})
  if(NOT ARG_SHARDS)
    set(ARG_SHARDS 1)
  endif()
  foreach(shard RANGE 1 ${ARG_SHARDS})
    set(test ${name})
    if(ARG_SHARDS GREATER 1)
      set(test ${name}_${shard})
    endif()
    math(EXPR index "${shard} - 1")
    set(environment
      GTEST_TOTAL_SHARDS=${ARG_SHARDS} GTEST_SHARD_INDEX=${index}
      XDG_CONFIG_HOME=${CMAKE_CURRENT_BINARY_DIR}/${test}_settings
      QT_QPA_PLATFORM=offscreen EVTSRV_STOP_FIFO=1 EVTSRV_STOP_SOCKET=1 EVTSRV_STOP_THREAD=1 ${ARG_ENVIRONMENT})
    add_test(NAME ${test} COMMAND ${name} --gtest_brief=1)
    set_tests_properties(${test} PROPERTIES TIMEOUT 300 COST ${ARG_SHARDS} ENVIRONMENT "${environment}")
  endforeach()
endfunction()

# sonorak_benchmark(name [QT] SOURCES file... [LINK target...])
function(sonorak_benchmark name)
  cmake_parse_arguments(ARG "QT" "" "SOURCES;LINK" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  set_target_properties(${name} PROPERTIES AUTOMOC ${ARG_QT})
  target_link_libraries(${name} PRIVATE sonorak_options benchmark::benchmark benchmark::benchmark_main ${ARG_LINK})
endfunction()
