# Packs FOLDER into OUT/NAME.zip and writes the list of versions that offers it: cmake -DFOLDER=... -DOUT=... -P
set(archive ${OUT}/update-${VERSION}.zip)
file(MAKE_DIRECTORY ${OUT})
execute_process(COMMAND ${CMAKE_COMMAND} -E tar cf ${archive} --format=zip ql_resource WORKING_DIRECTORY ${FOLDER}
                COMMAND_ERROR_IS_FATAL ANY)
file(MD5 ${archive} md5)
file(SIZE ${archive} size)
file(WRITE ${OUT}/updates.xml "<?xml version=\"1.0\" encoding=\"utf-8\"?>
<versions>
    <version versionId=\"${VERSION}\" needUpdate=\"1\" zipURL=\"http://127.0.0.1:{http}/update-${VERSION}.zip\"
             zipMD5=\"${md5}\" zipSize=\"${size}\" needAppUpdate=\"0\" appUpdateURL=\"\"/>
</versions>
")
