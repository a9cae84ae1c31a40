# The complete resource package, build/*/package: what lies in sample/package as it stands, and everything that is
# made from descriptions. Each step leaves a file in package-steps, so that a change redoes only what it touches.
set(package ${CMAKE_BINARY_DIR}/package)
set(steps ${CMAKE_BINARY_DIR}/package-steps)
file(MAKE_DIRECTORY ${package} ${steps} ${CMAKE_CURRENT_SOURCE_DIR}/package)

# package_step(NAME COMMENT DEPENDS ... COMMANDS COMMAND ...)
function(package_step name comment)
    cmake_parse_arguments(ARG "" "" "DEPENDS;COMMANDS" ${ARGN})
    add_custom_command(OUTPUT ${steps}/${name} ${ARG_COMMANDS}
                       COMMAND ${CMAKE_COMMAND} -E touch ${steps}/${name}
                       DEPENDS ${ARG_DEPENDS} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMENT "${comment}" VERBATIM)
endfunction()

file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/package/*)
package_step(files "Copying settings" DEPENDS ${files}
             COMMANDS COMMAND ${CMAKE_COMMAND} -E copy_directory ${CMAKE_CURRENT_SOURCE_DIR}/package ${package})

# All tables come from one run, since rows name what stands in other files. That of the windows is made with the
# layouts.
file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/data/*.txt)
package_step(tables "Filling the tables" DEPENDS tablec ${sources}
             COMMANDS COMMAND tablec --out ${package} --without uiwindow ${sources})
add_custom_target(sample_tables DEPENDS ${steps}/tables)

find_file(ROUND_FONT Quicksand-Bold.ttf PATHS /usr/share/fonts/truetype/quicksand)
find_file(TITLE_FONT Dosis-ExtraBold.otf PATHS /usr/share/fonts/opentype/dosis)
if(NOT ROUND_FONT OR NOT TITLE_FONT)
    message(FATAL_ERROR "Fonts are missing: scripts/setup.sh names the packages fonts-quicksand and fonts-dosis")
endif()
package_step(font "Copying the fonts" DEPENDS ${ROUND_FONT} ${TITLE_FONT}
             COMMANDS COMMAND ${CMAKE_COMMAND} -E copy ${ROUND_FONT} ${package}/ql_resource/ui/font/GameRound.ttf
                      COMMAND ${CMAKE_COMMAND} -E copy ${TITLE_FONT} ${package}/ql_resource/ui/font/GameTitle.otf)

# Pictures: a step for each file of descriptions. What lies in art/parts is known to all of them.
file(GLOB parts CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/art/parts/*.art)
file(GLOB arts CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/art/*.art)
set(with --font title=${TITLE_FONT} --font plain=${ROUND_FONT})
foreach(part ${parts})
    list(APPEND with --with ${part})
endforeach()
set(pictures)
foreach(art ${arts} ${CMAKE_CURRENT_SOURCE_DIR}/art/parts/figures.art)
    get_filename_component(name ${art} NAME)
    package_step(${name} "Drawing ${name}" DEPENDS artist ${art} ${parts}
                 COMMANDS COMMAND artist --out ${package} --record ${steps}/${name}.files ${with} ${art})
    list(APPEND pictures ${steps}/${name})
endforeach()

file(GLOB effects CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/art/effects/*.fx)
package_step(effects "Making the effects" DEPENDS effectc ${effects}
             COMMANDS COMMAND effectc ${package}/ql_resource/effect ${steps}/effects.files ${effects})

# What sources, layouts, tables and the server ask for and nobody described is drawn after its name. The list of
# everything that is asked for lies beside the steps.
file(GLOB_RECURSE code CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Classes/*.cpp ${CMAKE_SOURCE_DIR}/Classes/*.h)
file(GLOB_RECURSE layouts CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/layouts/*.ui)
set(whole_layouts ${layouts})
list(FILTER whole_layouts EXCLUDE REGEX "/layouts/parts/")  # others insert these
file(GLOB replies CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/server/replies/*.txt)
set(styles ${CMAKE_CURRENT_SOURCE_DIR}/layouts/common.style)
list(TRANSFORM arts PREPEND "--with;" OUTPUT_VARIABLE described)
set(asked ${steps}/asked-pictures.txt)
add_custom_command(OUTPUT ${asked}
                   COMMAND artist --out ${package} --record ${steps}/standins.files ${with} ${described} --asked ${asked}
                           Classes sample/layouts sample/server/replies ${package}/ql_resource/data
                   DEPENDS artist ${arts} ${parts} ${code} ${layouts} ${replies} ${styles} ${steps}/files
                           ${steps}/tables
                   WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMENT "Looking for pictures that nobody drew" VERBATIM)
add_custom_target(standins DEPENDS ${asked})

# Layouts take the sizes of pictures and letters from the package. The table of windows comes from them.
package_step(layouts "Arranging the windows" DEPENDS layoutc ${styles} ${layouts} ${pictures} ${steps}/font
             ${steps}/files
             COMMANDS COMMAND ${CMAKE_COMMAND} -E make_directory ${package}/ql_resource/data
                      COMMAND layoutc --styles ${styles} --package ${package} --out ${package}/ql_resource/ui
                              --table ${package}/ql_resource/data/uiwindow.txt ${whole_layouts})

package_step(names "Looking for widgets that layouts lack" DEPENDS namecheck ${steps}/layouts ${code}
             COMMANDS COMMAND namecheck --tell ${package}/ql_resource/ui Classes/windows Classes/ui)

# What the stand-in server offers as an update: a few files that the game lays over the package.
set(update ${CMAKE_CURRENT_SOURCE_DIR}/update)
file(GLOB_RECURSE files CONFIGURE_DEPENDS ${update}/*)
package_step(update "Packing the update" DEPENDS artist ${files} ${parts}
             COMMANDS COMMAND ${CMAKE_COMMAND} -E copy_directory ${update}/files ${steps}/update-files
                      COMMAND artist --out ${steps}/update-files ${with} ${update}/update.art
                      COMMAND ${CMAKE_COMMAND} -DFOLDER=${steps}/update-files -DOUT=${CMAKE_BINARY_DIR}/updates
                              -DVERSION=1.0.1 -P ${update}/pack.cmake)

# Comes after the stand-ins, but a change in some source does not arrange the windows anew.
add_custom_target(package ALL DEPENDS ${steps}/files ${steps}/tables ${steps}/font ${pictures}
                  ${steps}/effects ${steps}/layouts ${steps}/names ${steps}/update)
add_dependencies(package standins)
