list(APPEND CMAKE_AUTOMOC_MACRO_NAMES VALUE VIEW_MODEL REACHED_BY_NAME)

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

# What the first screens need, and what every screen uses, is part of the library App. All other folders of app/ui/ are features.
set(first_screens auth cards kit reports shell typing voice writing)

# quelta_module(<library> [URI <QML module>] [IMPORTS <QML modules>] [USES <libraries>])
# Makes a library of the folder's files. With a URI the folder is a QML module too, so that a changed header
# rebuilds its own folder only. A feature is a shared library of its own, which is loaded after the sign-in.
function(quelta_module name)
  cmake_parse_arguments(arg "" "URI" "IMPORTS;USES" ${ARGN})
  string(FIND ${CMAKE_CURRENT_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/app/ui/ in_ui)
  if(arg_URI AND in_ui EQUAL 0 AND NOT name IN_LIST first_screens)
    set(feature TRUE)
    set(kind SHARED)
    set(plugin NO_PLUGIN)
  else()
    set(kind STATIC)
  endif()
  file(GLOB sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.h *.cpp)
  file(GLOB pages CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.qml)
  if(arg_URI)
    foreach(page ${pages})
      file(STRINGS ${page} singleton REGEX "^pragma Singleton" LIMIT_COUNT 1)
      if(singleton)
        set_source_files_properties(${page} PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
      endif()
    endforeach()
    qt_add_library(${name} ${kind})
    string(REPLACE . / path ${arg_URI})
    qt_add_qml_module(${name} URI ${arg_URI} VERSION 1.0 OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/${path} RESOURCE_PREFIX / ${as_written} ${plugin}
      SOURCES ${sources} QML_FILES ${pages} IMPORT_PATH ${CMAKE_BINARY_DIR} DEPENDENCIES QtQuick QtQuick.Templates QtQml.Models IMPORTS ${arg_IMPORTS})
    target_include_directories(${name} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR})
    if(feature)
      set_target_properties(${name} PROPERTIES QT_QMLCACHEGEN_ARGUMENTS --only-bytecode)  # runs as the tests run it; C++ is worth its building time on the first screens only
    else()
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
  else()
    target_link_libraries(${name} PUBLIC quelta_base ${arg_USES})
    set_property(GLOBAL APPEND PROPERTY QUELTA_MODULES ${name})
  endif()
endfunction()
