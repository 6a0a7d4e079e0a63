list(APPEND CMAKE_AUTOMOC_MACRO_NAMES VALUE VIEW_MODEL QML_CREATED_IN_CPP REGISTER_QML_SINGLETON)
set(CMAKE_AUTOGEN_ORIGIN_DEPENDS OFF)  # moc reads headers only; with the default, a feature waits until all below it is linked

# What every source file of the application may use. One set for all, so that they can share one precompiled header.
add_library(quelta_base INTERFACE)
target_link_libraries(quelta_base INTERFACE
  Qt6::Core Qt6::Gui Qt6::Network Qt6::Qml Qt6::Quick Qt6::Svg Qt6::DBus)
target_include_directories(quelta_base INTERFACE ${CMAKE_SOURCE_DIR}/app)

add_library(quelta_precompiled OBJECT ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
target_link_libraries(quelta_precompiled PRIVATE quelta_base)
target_precompile_headers(quelta_precompiled PRIVATE ${CMAKE_SOURCE_DIR}/cmake/precompiled.h)

option(QUELTA_COMPILE_QML "Turn QML into C++ while building. Without it the build takes half the time, and pages open later; so do the tests" ON)
if(NOT QUELTA_COMPILE_QML)
  set(as_written NO_CACHEGEN)
endif()

# Qt's tools write all their files again whenever any header changed, and every page would be compiled anew.
foreach(tool qmltyperegistrar qmlcachegen)
  get_target_property(path Qt6::${tool} IMPORTED_LOCATION_RELEASE)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/tools/${tool} CONTENT "#!/bin/sh\nexec '${CMAKE_SOURCE_DIR}/cmake/unless-same' ${path} \"$@\"\n")
  file(CHMOD ${CMAKE_BINARY_DIR}/tools/${tool} PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE)
  foreach(kind "" _NONE _RELEASE _RELWITHDEBINFO _MINSIZEREL _DEBUG)
    set_target_properties(Qt6::${tool} PROPERTIES IMPORTED_LOCATION${kind} ${CMAKE_BINARY_DIR}/tools/${tool})
  endforeach()
endforeach()

# The program finds its libraries and files beside itself, here in bin/ and where it is installed.
set(QUELTA_HOME lib/quelta)

# quelta_files(<file or folder>…): what the program reads while it runs.
function(quelta_files)
  file(COPY ${ARGN} DESTINATION ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})
  foreach(path ${ARGN})
    get_filename_component(name ${path} NAME)
    set(copy ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/${name})
    if(IS_DIRECTORY ${copy})
      install(DIRECTORY ${copy} DESTINATION ${QUELTA_HOME})
    else()
      install(FILES ${copy} DESTINATION ${QUELTA_HOME})
    endif()
  endforeach()
endfunction()

# quelta_plugin(<library> <source>… USES <libraries>)
# Makes a library that `resolveFunction` loads on first use, with all that only it needs.
function(quelta_plugin name)
  cmake_parse_arguments(arg "" "" "USES" ${ARGN})
  add_library(${name} MODULE ${arg_UNPARSED_ARGUMENTS})
  target_link_libraries(${name} PRIVATE quelta_base ${arg_USES})
  target_precompile_headers(${name} REUSE_FROM quelta_precompiled)
  install(TARGETS ${name} DESTINATION ${QUELTA_HOME})
endfunction()

# CMake lets generated files, and with them all sources of a target, wait until the libraries below it are linked.
# If another target needs them too, they only wait for what both depend on: that is all the second one here is for.
function(generate_early name files)
  get_target_property(sources ${name} SOURCES)
  list(FILTER sources INCLUDE REGEX ${files})
  add_custom_target(${name}_generated DEPENDS ${sources})
  foreach(needed ${ARGN})
    add_dependencies(${name} ${needed})
    add_dependencies(${name}_generated ${needed})
  endforeach()
endfunction()

# quelta_module(<library> [URI <QML module>] [IMPORTS <QML modules>] [USES <libraries>])
# Makes a library of the folder's files. With a URI the folder is a QML module too, so that a changed header
# rebuilds its own folder only. A feature is a shared library of its own, which is loaded after the sign-in.
function(quelta_module name)
  cmake_parse_arguments(arg "" "URI" "IMPORTS;USES" ${ARGN})
  string(FIND ${CMAKE_CURRENT_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/app/features/ in_features)
  if(in_features EQUAL 0)
    set(feature TRUE)
    set(kind SHARED)
    set(plugin NO_PLUGIN)
    list(APPEND arg_IMPORTS Quelta.Routing)  # any page may lead to any other
  else()
    set(kind STATIC)
  endif()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.h *.cpp)
  file(GLOB_RECURSE pages CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.qml)
  file(GLOB_RECURSE others CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} */CMakeLists.txt)
  list(REMOVE_ITEM others CMakeLists.txt)
  list(TRANSFORM others REPLACE "CMakeLists.txt$" "")
  foreach(other ${others})
    list(FILTER sources EXCLUDE REGEX "^${other}")
    list(FILTER pages EXCLUDE REGEX "^${other}")
  endforeach()
  set(folders ${sources})
  list(TRANSFORM folders REPLACE "/?[^/]+$" "")
  list(REMOVE_DUPLICATES folders)
  list(TRANSFORM folders PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  if(arg_URI)
    qt_add_library(${name} ${kind})
    string(REPLACE . / path ${arg_URI})
    set(output ${CMAKE_BINARY_DIR}/${path})
    file(MAKE_DIRECTORY ${output})
    foreach(page ${pages})  # QML sees one folder. Qt would copy each page with a process of its own, whenever CMake runs
      get_filename_component(flat ${page} NAME)
      file(CREATE_LINK ${CMAKE_CURRENT_SOURCE_DIR}/${page} ${output}/${flat} SYMBOLIC)
      file(STRINGS ${page} singleton REGEX "^pragma Singleton" LIMIT_COUNT 1)
      if(singleton)
        set_source_files_properties(${output}/${flat} PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
      endif()
      set_source_files_properties(${output}/${flat} PROPERTIES QT_RESOURCE_ALIAS ${flat})
      list(APPEND links ${output}/${flat})
    endforeach()
    qt_add_qml_module(${name} URI ${arg_URI} VERSION 1.0 OUTPUT_DIRECTORY ${output} RESOURCE_PREFIX / ${as_written} ${plugin}
      SOURCES ${sources} QML_FILES ${links} IMPORT_PATH ${CMAKE_BINARY_DIR} DEPENDENCIES QtQuick QtQuick.Templates QtQml.Models IMPORTS ${arg_IMPORTS})
    cmake_language(EVAL CODE "cmake_language(DEFER CALL generate_early ${name} /.rcc/ all_qmltyperegistrations)")  # once the folder has added its resources
    if(feature)
      target_include_directories(${name} PRIVATE ${folders})  # for the registration of its types only: a new feature changes nobody's command line
      set_target_properties(${name} PROPERTIES QT_QMLCACHEGEN_ARGUMENTS --only-bytecode)  # runs as the tests run it; C++ is worth its building time on the first screens only
    else()
      target_include_directories(${name} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR} ${folders})
      set_property(GLOBAL APPEND PROPERTY QUELTA_PLUGINS ${name}plugin)
    endif()
  else()
    qt_add_library(${name} ${kind} ${sources})
  endif()
  # Changes when a file comes or goes, so that moc looks for new classes; it would see changed files only.
  file(CONFIGURE OUTPUT ${name}_files.h CONTENT "// ${sources}\n")
  target_sources(${name} PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/${name}_files.h)
  target_precompile_headers(${name} REUSE_FROM quelta_precompiled)
  if(feature)
    list(TRANSFORM arg_USES REPLACE "(.+)" "$<$<STREQUAL:$<TARGET_PROPERTY:\\1,TYPE>,SHARED_LIBRARY>:\\1>")  # the others are in App
    target_link_libraries(${name} PUBLIC App ${arg_USES})
    set_property(GLOBAL APPEND PROPERTY QUELTA_FEATURES ${name})
    install(TARGETS ${name} DESTINATION ${QUELTA_HOME})
  else()
    target_link_libraries(${name} PUBLIC quelta_base ${arg_USES})
    set_property(GLOBAL APPEND PROPERTY QUELTA_MODULES ${name})
  endif()
endfunction()
